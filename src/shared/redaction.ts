const REDACTED = '[redacted]';
const MAX_DEPTH = 6;
const MAX_ITEMS = 200;
const MAX_TEXT_LENGTH = 20_000;

const SECRET_NAME =
  /^(token|nonce|verifier)$|passw(or)?d|secret|credential|authori[sz]ation|cookie|(access|refresh|id|custom|auth|bearer|session|push)_?-?token|api_?-?key|code_?-?verifier/i;

// None may begin with a repetition, which a long word would have tried anew from each of its letters.
const SECRET_TEXTS: [RegExp, string][] = [
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, REDACTED],
  [/\b(Bearer|Basic)\s+[\w.~+/=-]+/gi, `$1 ${REDACTED}`],
  [/\b((?:Proxy-)?Authorization|Cookie)\s*:\s*[^\r\n]+/gi, `$1: ${REDACTED}`],
  // Query fields and form bodies.
  [
    /([?&#](?:code|state|nonce|token|password|secret|api_?key|code_verifier|\w*_token|\w*_token_hint)=)[^&#\s"']+/gi,
    `$1${REDACTED}`,
  ],
  [
    /((?:passw(?:or)?d|secret|token|credentials?)["']?\s*[:=]\s*)(?:"[^"]*"|'[^']*'|[^\s,;&}"']+)/gi,
    `$1${REDACTED}`,
  ],
  // A password within an address.
  [/([a-z]:(?:\/\/)?[^\s:@/]+):[^\s@/]{1,1000}@/gi, `$1:${REDACTED}@`],
];

export function redactText(text: string): string {
  const cut = text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}…` : text;
  return SECRET_TEXTS.reduce((result, [pattern, replacement]) => result.replace(pattern, replacement), cut);
}

/** A copy that can be written as JSON and cloned to another process, without secrets, cycles or endless lists. */
export function toSafeValue(value: unknown, depth = 0, parents: object[] = []): unknown {
  if (typeof value === 'string') return redactText(value);
  if (typeof value === 'bigint' || typeof value === 'symbol') return String(value);
  if (typeof value === 'function') return `[function ${value.name}]`;
  if (typeof value !== 'object' || value === null) return value;
  if (parents.includes(value)) return '[circular]';
  if (value instanceof Error) {
    return { name: value.name, message: redactText(value.message), stack: redactText(value.stack ?? '') };
  }
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? 'Invalid Date' : value.toISOString();
  if (depth >= MAX_DEPTH) return '[…]';
  const path = [...parents, value];
  if (value instanceof Map) return toSafeValue(Object.fromEntries(value), depth, path);
  if (Array.isArray(value) || value instanceof Set) {
    const items = [...value];
    const safe = items.slice(0, MAX_ITEMS).map((item) => toSafeValue(item, depth + 1, path));
    return items.length > MAX_ITEMS ? [...safe, `… ${items.length - MAX_ITEMS} more`] : safe;
  }
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer) return `[${value.byteLength} bytes]`;
  return Object.fromEntries(
    Object.entries(value)
      .slice(0, MAX_ITEMS)
      .map(([name, item]) => [
        name,
        SECRET_NAME.test(name) && item ? REDACTED : toSafeValue(item, depth + 1, path),
      ]),
  );
}
