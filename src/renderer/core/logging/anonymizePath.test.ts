/*
 * Checks that spaced, bracketed and percent-encoded phone numbers are replaced, while short
 * numbers and UUIDs stay.
 */
import { expect, test } from 'vitest';
import { anonymizeText } from './anonymizePath';

// `undefined` as the second value triggers the default `sent = text`, so that row expects its text
// back unchanged.
test.each([
  [
    'Could not start warm transfer for call 7 to +49 (0)40 123-4567',
    'Could not start warm transfer for call 7 to :number',
  ],
  ['User may not open /main/contacts/number/+494012345/', 'User may not open /main/contacts/number/:number/'],
  ['GET /contacts?q=%2B49%20(0)40%20123-4567 failed', 'GET /contacts?q=:number failed'],
  ['GET /open?link=tel%3A%2B494012345 failed', 'GET /open?link=tel%3A:number failed'],
  ['Call 12345678-1234-4321-8765-123456789012 answered with 503', undefined],
])('telemetry gets "%s" without numbers', (text, sent = text) => expect(anonymizeText(text)).toBe(sent));
