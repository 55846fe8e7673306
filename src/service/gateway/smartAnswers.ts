/*
 * Answers a set of questions from an event's transcript in two stages. The request checks its
 * input, marks the answers as loading and returns; a delayed step then writes the answers and
 * passes the event on to be copied to the note.
 */
import { z } from 'zod';
import type { InboxEventDocumentation } from '@/renderer/data';
import { copyAnswersToNote } from '../accounts/copyAnswersToNote';
import type { ServiceContext } from '../backEnd';
import { answerQuestions, type QuestionSet } from '../demo/documentation';
import { Refusal } from '../http';
import { type Route, route, zId } from '../router';

const ANSWERING_MS = 1500;

const zRequest = z.object({ channelId: zId, eventId: zId, setId: zId.optional() });

/** Answers a set of questions anew. */
export function createSmartAnswersRoutes({ documents, later }: ServiceContext): Route[] {
  const readDocumentation = (path: string) =>
    documents.get(path)?.documentation as InboxEventDocumentation | undefined;

  return [
    route('POST /gateway/smart-answers', { body: zRequest }, ({ person, body }) => {
      const path = `Accounts/${person.accountId}/channels/${body.channelId}/inbox-events/${body.eventId}`;
      const { transcription, smartAnswers } = readDocumentation(path) ?? {};
      const transcript = transcription?.items;
      if (!transcript?.length) throw new Refusal(404, { message: 'No transcript' });
      // Without a set in the request, the one used last for this event is answered again.
      const setId = body.setId ?? smartAnswers?.setId;
      const set = documents.get(`SmartAnswersConfigs/${person.uid}/sets/${setId}`) as QuestionSet | undefined;
      // The lookup above also runs without an id, so both are checked here, before anything is
      // written.
      if (!setId || !set) throw new Refusal(404, { message: 'No such set' });

      documents.update(path, { 'documentation.smartAnswers': { status: 'loading', setId } });
      later(ANSWERING_MS, () => {
        const waiting = readDocumentation(path)?.smartAnswers;
        // Another request may have chosen a different set meanwhile. If set A is asked for and
        // then B within 1.5 s, the step for A finds B's id and stops, leaving the result to B.
        if (waiting?.status !== 'loading' || waiting.setId !== setId) return;
        documents.update(path, {
          'documentation.smartAnswers': answerQuestions(setId, set, transcript, person.uid),
        });
        copyAnswersToNote(documents, person, path);
      });
    }),
  ];
}
