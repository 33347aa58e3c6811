export const userOfTokens = async (world: unknown, idToken: string, accessToken: string): Promise<string> => 'alice';
