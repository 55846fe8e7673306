import type { BackEnd, Person, ServiceContext } from '../backEnd';
import { readJson, sendJson } from '../http';

type CloudFunction = (data: unknown, person: Person) => unknown;

export interface FunctionsBackEnd extends BackEnd {
  /** By name; tests may add or replace some. */
  functions: Record<string, CloudFunction>;
  /** The quality record of each finished call, oldest first. */
  callQualityReports: unknown[];
}

/** The cloud's callable functions at `/<project>/<region>/<name>`. */
export function createFunctions(
  projectId: string,
  personOf: (token: string | undefined) => Person | undefined,
  log: ServiceContext['log'],
): FunctionsBackEnd {
  const callQualityReports: unknown[] = [];
  const backEnd: FunctionsBackEnd = {
    callQualityReports,
    functions: {
      writeCallWebRTCStats: (data) => {
        callQualityReports.push(data);
        return { success: true };
      },
    },
    async handle(request, response, { pathname }) {
      const [project, , name] = pathname.slice(1).split('/');
      if (project !== projectId || !name || request.method !== 'POST') return false;
      const refuse = (code: number, status: string) =>
        sendJson(response, { error: { status, message: status } }, code);
      const person = personOf(request.headers.authorization?.replace('Bearer ', ''));
      if (!person) return refuse(401, 'UNAUTHENTICATED');
      const run = backEnd.functions[name];
      if (!run) {
        log(`There is no cloud function ${name}`);
        return refuse(404, 'NOT_FOUND');
      }
      const { data } = await readJson(request);
      try {
        return sendJson(response, { result: (await run(data, person)) ?? null });
      } catch (error) {
        log(`The cloud function ${name} failed: ${error}`);
        return refuse(500, 'INTERNAL');
      }
    },
  };
  return backEnd;
}
