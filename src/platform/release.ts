/** Whether the server has a newer version of the app than this one, whose files can no longer be had. A phone has them all. */
export const isOutdated = async () => false;
