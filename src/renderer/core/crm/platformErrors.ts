import { DorixRequestError, zProblemDetails } from '@/renderer/data';

/** The platform's answer behind a failure of `integrationPlatformService`; none when it couldn't be reached. */
const getAnswer = (error: unknown) =>
  error instanceof Error && error.cause instanceof DorixRequestError ? error.cause : undefined;

export const isNotFoundError = (error: unknown): boolean => getAnswer(error)?.status === 404;

/** As a rule an `IntegrationErrorType`. */
export const getPlatformErrorType = (error: unknown): string | undefined =>
  zProblemDetails.safeParse(getAnswer(error)?.body).data?.type;
