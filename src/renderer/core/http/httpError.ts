/** An answer with a status that the caller can't use. */
export class HttpError extends Error {
  override readonly name = 'HttpError';

  constructor(
    readonly status: number,
    readonly body?: unknown,
  ) {
    super(`HTTP ${status}`);
  }
}

export const isHttpError = (error: unknown, status: number): boolean =>
  error instanceof HttpError && error.status === status;
