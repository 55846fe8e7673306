/** Where the local storage holds the login's tokens. */
export const TOKENS_KEY = 'loginTokens';
