/**
 * Tag for the path of a REST call: every value becomes exactly one encoded segment.
 * Throws for "", "." and "..", which no encoding keeps from naming another resource.
 */
export function restPath(texts: TemplateStringsArray, ...ids: (string | number)[]): string {
  return String.raw({ raw: texts }, ...ids.map((id) => toSegment(String(id))));
}

function toSegment(id: string): string {
  if (/^\.{0,2}$/.test(id)) throw new Error(`"${id}" is not a valid path segment`);
  return encodeURIComponent(id);
}
