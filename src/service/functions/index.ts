import { z } from 'zod';
import type { BackEnd, ServiceContext } from '../backEnd';
import { route } from '../router';

export interface FunctionsBackEnd extends BackEnd {
  /** The quality record of each finished call, oldest first. */
  callQualityReports: unknown[];
}

const MAX_REPORTS = 1000;

/** The cloud's callable functions: each takes `{ data }` and answers `{ result }`. */
export function createFunctions(projectId: string, { keep }: ServiceContext): FunctionsBackEnd {
  const callQualityReports = keep<unknown[]>('callQualityReports', []);
  return {
    callQualityReports,
    routes: [
      route(
        `POST /${projectId}/:region/writeCallWebRTCStats`,
        { body: z.object({ data: z.looseObject({}) }) },
        ({ body }) => {
          if (callQualityReports.push(body.data) > MAX_REPORTS) callQualityReports.shift();
          return { result: { success: true } };
        },
      ),
    ],
  };
}
