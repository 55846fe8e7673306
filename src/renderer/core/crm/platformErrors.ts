import { DorixRequestError, zProblemDetails } from '@/renderer/data';

/** The platform's answer behind a failure of `integrationPlatformService`; none when it couldn't be reached. */
const getAnswer = (error: unknown) =>
  error instanceof Error && error.cause instanceof DorixRequestError ? error.cause : undefined;

export const isNotFoundError = (error: unknown): boolean => getAnswer(error)?.status === 404;

/** Also a 401: the login is renewed, or the computer's clock set right. */
const PASSING_STATUSES = [401, 408, 429];

/** The platform has said no, and will again. Anything else, such as no answer or a CRM that is down, may pass. */
export function isRefusal(error: unknown): boolean {
  const status = getAnswer(error)?.status;
  return status !== undefined && status < 500 && !PASSING_STATUSES.includes(status);
}

const getProblem = (error: unknown) => zProblemDetails.safeParse(getAnswer(error)?.body).data;

export const isNotConnectedError = (error: unknown): boolean =>
  getProblem(error)?.translationKey === 'INTEGRATION_NOT_CONNECTED';

/** As a rule an `IntegrationErrorType`. */
export const getPlatformErrorType = (error: unknown): string | undefined => getProblem(error)?.type;
