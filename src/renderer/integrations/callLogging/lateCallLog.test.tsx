/*
 * Renders the note and the summary of one call against a real store, before and after the stored
 * call log is loaded. Both editors have to be read-only until then, and loading must not replace
 * the element that has the focus.
 */
import { act, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { CallLogDocumentSchema } from '@/renderer/data';
import { createUserStore, loadCallLog, setCallLogIdentifier } from '@/renderer/store';
import { CallLogNoteSection } from './CallLogNoteSection';
import { CallSummarySection } from './CallSummarySection';

test('a call log that comes late leaves the focus in its note, and its summary can’t be overwritten before', async () => {
  const identifier = { accountId: 'a', channelId: 'c', sessionId: 's' };
  const store = createUserStore('lena');
  store.dispatch(setCallLogIdentifier({ callLogIdentifier: identifier }));
  render(
    <Provider store={store}>
      <CallLogNoteSection callLogIdentifier={identifier} isEditable />
      <CallSummarySection
        summary="<p>By the AI</p>"
        callLogIdentifier={identifier}
        canPushToCRM={false}
        isOwner
        isEditable
      />
    </Provider>,
  );
  const boxes = await screen.findAllByRole('textbox', {}, { timeout: 20_000 });
  // An editor that was mounted anew would leave its old box disconnected and give false here, so
  // this also proves that the boxes found at first are still the ones on the page.
  const areEditable = () => boxes.map((box) => box.isConnected && box.getAttribute('contenteditable'));
  expect(areEditable()).toEqual(['false', 'false']);

  // Focused while still read-only, so that the load has a focus to lose.
  act(() => boxes[0]?.focus());
  const callLog = CallLogDocumentSchema.parse({ note: { content: '<p>Mine</p>' } });
  act(() => void store.dispatch(loadCallLog({ sessionId: 's', callLog })));
  expect(areEditable()).toEqual(['true', 'true']);
  expect(document.activeElement).toBe(boxes[0]);
  expect(boxes[0]?.textContent).toBe('Mine');
});
