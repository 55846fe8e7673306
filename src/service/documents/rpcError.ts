const CODES = {
  INVALID_ARGUMENT: 3,
  NOT_FOUND: 5,
  ALREADY_EXISTS: 6,
  PERMISSION_DENIED: 7,
  FAILED_PRECONDITION: 9,
  UNIMPLEMENTED: 12,
  INTERNAL: 13,
  UNAVAILABLE: 14,
  UNAUTHENTICATED: 16,
};

/** The client builds its own error code from `status`. */
export class RpcError extends Error {
  constructor(
    readonly status: keyof typeof CODES,
    message: string,
  ) {
    super(message);
  }

  /** Any other error is a fault of the service. */
  static from(error: unknown): RpcError {
    if (error instanceof RpcError) return error;
    console.error(error);
    return new RpcError('INTERNAL', 'Internal error');
  }

  toJSON() {
    return { code: CODES[this.status], status: this.status, message: this.message };
  }
}
