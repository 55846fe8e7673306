/*
 * Renders a component that throws inside the boundary and nothing else, so the title bar and the
 * error heading must come without any provider around them.
 */
import { render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AppErrorBoundary } from './AppErrorBoundary';

const Broken = () => {
  throw new Error('broken');
};

test('with the Windows title bar the error page shows without a store or a user', () => {
  // React also reports a caught error on the console; the mock keeps that out of the test's
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Windows Chrome/140 ParlonaDesktop/1.0');
  vi.stubGlobal('desktopBridge', { platform: 'win32' });
  onTestFinished(() => void vi.unstubAllGlobals());
  render(
    <AppErrorBoundary>
      <Broken />
    </AppErrorBoundary>,
  );
  expect(document.getElementById('titlebar')).not.toBeNull();
  expect(screen.getByRole('heading').textContent).toContain('Something went wrong');
});
