export enum SessionErrorCode {
  /** The account's product doesn't include the app. */
  INSUFFICIENT_PRODUCT = 'INSUFFICIENT_PRODUCT',
  /** The service doesn't know the signed-in user. */
  USER_NOT_FOUND = 'USER_NOT_FOUND',
  SESSION_EXPIRED = 'SESSION_EXPIRED',
  /** Nobody is signed in. */
  SIGNED_OUT = 'SIGNED_OUT',
  /** The login server's answer doesn't belong to a sign-in that this app started. */
  INVALID_ANSWER = 'INVALID_ANSWER',
  LOGIN_REFUSED = 'LOGIN_REFUSED',
}

export class SessionError extends Error {
  override readonly name = 'SessionError';

  constructor(
    readonly code: SessionErrorCode,
    message: string = code,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
