/*
 * Lists, adds and removes the callers an account blocks, working directly on the set that
 * `Blocklist` holds for it.
 */
import { z } from 'zod';
import type { ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route } from '../router';

/**
 * Takes a leading plus off before adding one, so `+4930` and `4930` both become `+4930` and mean
 * the same entry.
 */
const withPlus = (number: string) => `+${number.replace(/^\+/, '')}`;

export function createBlocklistRoutes({ blocklist }: ServiceContext): Route[] {
  return [
    route('GET /api/v2/blacklist/incoming', ({ person }) => ({
      items: [...blocklist.numbersOf(person.accountId)].map((phoneNumber) => ({
        phoneNumber,
        isBlock: false,
      })),
    })),
    route(
      'POST /api/v2/blacklist/incoming',
      { body: z.object({ phoneNumber: z.string().min(1) }) },
      ({ person, body }) => {
        const numbers = blocklist.numbersOf(person.accountId);
        const number = withPlus(body.phoneNumber);
        if (numbers.has(number)) throw new Refusal(409, { message: 'Already blocked' });
        // This is the stored set and not a copy, so later calls are checked against the number
        // too.
        numbers.add(number);
      },
    ),
    route('DELETE /api/v2/blacklist/incoming/:number', ({ person, params }) => {
      if (!blocklist.numbersOf(person.accountId).delete(withPlus(params.number))) {
        throw new Refusal(404, { message: 'Not blocked' });
      }
    }),
  ];
}
