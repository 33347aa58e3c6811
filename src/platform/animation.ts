/** Animations run beside the script, so they stay smooth while the app works. */
export const nativeDriver: boolean = true;
