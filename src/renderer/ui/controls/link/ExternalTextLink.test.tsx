/*
 * Checks which addresses become links: https and mailto ones do, while for the other schemes the
 * text stands without an anchor and href is undefined.
 */
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { toMailtoAddress } from '@/renderer/core/platform';
import { ExternalTextLink } from './ExternalTextLink';

test.each([
  ['https://example.com/help', 'https://example.com/help'],
  [
    toMailtoAddress('ada@example.com?bcc=eve@example.com'),
    'mailto:ada@example.com%3Fbcc%3Deve%40example.com',
  ],
  ['file:///etc/passwd', undefined],
  ['data:text/html,<p>Sign in', undefined],
  ['parlona:call/0900123', undefined],
  [' JavaScript:alert(1)', undefined],
])('a link to %s leads to %s', (to, href) => {
  render(<ExternalTextLink to={to}>Read more</ExternalTextLink>);
  expect(screen.getByText('Read more').closest('a')?.getAttribute('href')).toBe(href);
});
