/*
 * Builds a request for each route of the service from the route's own schemas. `listRoutes`
 * collects the routes, `idsOf` looks up what a person owns, and `fillIn` puts such ids into the
 * path, the query and the body, with `invent` making up the rest.
 */
import { z } from 'zod';
import type { Service } from '@/service';
import type { BackEnd } from '@/service/backEnd';
import type { Route } from '@/service/router';

type Schema = z.core.JSONSchema.JSONSchema;
/** By the name of a parameter or field. */
type Values = Record<string, string | undefined>;

/** Tests that go through these also cover every route that is added later. */
export const listRoutes = (service: Service): Route[] =>
  Object.values(service).flatMap((part) => (part as BackEnd).routes ?? []);

/** The ids of somebody's own things, under the names that routes have for them. */
export function idsOf({ people, documents, pendrel }: Service, uid: string): Values {
  const { accountId, webUserId } = people.find((person) => person.uid === uid)!;
  const channels = `Accounts/${accountId}/channels`;
  // The person needs a channel with at least one event, and a contact with a last name that isn't
  // part of the team. Without them the lookup throws instead of filling in undefined.
  const channelId = documents.list(channels)[0]!.id;
  const eventId = documents.list(`${channels}/${channelId}/inbox-events`)[0]!.id;
  const contact = pendrel.bookOf(accountId).contacts.find(({ isTeam, lastName }) => !isTeam && lastName)!;
  // Somebody without agents has no `assistantId`; it stays undefined, and `fillIn` puts `text`
  // into a path in its place.
  const [assistantId] = (documents.get(`users/${uid}`)?.assistantIds ?? []) as string[];
  return {
    accountId,
    webUserId,
    assistantId,
    resultId: documents.list(`AssistantConfigs/${assistantId}/Results`)[0]?.id,
    channelId,
    channel: channelId,
    eventId,
    sessionId: eventId,
    smartAnswersByUserId: uid,
    username: `${webUserId}e1`,
    kind: 'voicemail',
    integrationName: contact.source,
    contactId: contact.id,
    lastName: 'Renamed',
    phoneNumber: contact.phoneNumbers[0]?.e164,
  };
}

function invent(schema: Schema, values: Values, name = ''): unknown {
  // Of several alternatives the first is taken. The name is passed on here and through lists, so
  // that an id inside them is still found in `values`.
  if (schema.anyOf) return invent(schema.anyOf[0]!, values, name);
  if (schema.const ?? schema.enum) return schema.const ?? schema.enum![0];
  if (schema.type === 'array') return [invent(schema.items as Schema, values, name)];
  if (schema.type === 'boolean') return true;
  if (schema.type === 'number' || schema.type === 'integer') return 1;
  if (schema.format === 'date-time') return '2040-01-01T00:00:00Z';
  // Also catches schemas without a type. A known value comes first, then an address for names that
  // contain `url`, then plain text.
  if (schema.type !== 'object') return values[name] ?? (/url/i.test(name) ? 'https://example.com/' : 'text');
  // Optional fields are filled only if there is a value of that name, so a request stays small but
  // still carries every id it has a place for.
  const fields = Object.entries(schema.properties ?? {}).filter(
    ([key]) => schema.required?.includes(key) || key in values,
  );
  return Object.fromEntries(fields.map(([key, field]) => [key, invent(field as Schema, values, key)]));
}

/** A request that fits the route's schemas, as the arguments of `Client.ask`. */
export function fillIn({ address, body, query }: Route, values: Values): [address: string, body?: unknown] {
  // The schema of the input counts, as a request is what goes in before any transformation. Types
  // that JSON Schema can't express become an empty schema instead of an error.
  const fill = (schema: z.ZodType) =>
    invent(z.toJSONSchema(schema, { io: 'input', unrepresentable: 'any' }), values);
  // Replaces a parameter together with its pattern: `/:channelId{.+}` becomes `/` and the id. The
  // method in front of the path is left as it is.
  const path = address.replace(/\/:(\w+)(\{.+\})?/g, (_, name) => `/${values[name] ?? 'text'}`);
  const search = query ? `?${new URLSearchParams(fill(query) as Record<string, string>)}` : '';
  return [path + search, body && fill(body)];
}
