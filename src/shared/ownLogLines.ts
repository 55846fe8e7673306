/**
 * Of a log with one record a line, those of this user, else of its latest: people share computers, and what one of them
 * did is nobody else's. A line that names no user belongs to whoever used that run of the app before it, else after it.
 */
export function selectOwnLogLines(lines: string[], userId?: string | null): string[] {
  const userOfRun = new Map<string, string>();
  let latest = { time: '', user: '' };
  const entries = lines.map((line) => {
    const [, app = ''] = line.match(/"app":\{([^}]*)\}/) ?? [];
    const entry = { line, run: readField(app, 'sessionStartId'), user: readField(app, 'userId') };
    const time = readField(line, 'timestamp');
    if (entry.user && !userOfRun.has(entry.run)) userOfRun.set(entry.run, entry.user);
    if (entry.user && time > latest.time) latest = { time, user: entry.user };
    return entry;
  });
  const owner = userId ?? latest.user;
  return entries
    .filter(({ run, user }) => {
      if (user) userOfRun.set(run, user);
      return (userOfRun.get(run) ?? owner) === owner;
    })
    .map(({ line }) => line);
}

/** Without parsing, since a log can have hundreds of thousands of lines. */
const readField = (json: string, name: string) => json.match(`"${name}":"([^"]*)"`)?.[1] ?? '';
