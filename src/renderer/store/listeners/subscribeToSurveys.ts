/*
 * Passes all valid surveys to the store with every change of their root collection.
 */
import { RootCollection, SurveyDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { loadSurveys } from '../slices/surveysSlice';
import { subscribeToCollection } from './subscribeToCollection';

export const subscribeToSurveys = (dispatch: AppDispatch): (() => void) =>
  subscribeToCollection({
    path: RootCollection.SURVEYS,
    schema: SurveyDocumentSchema,
    // Hands on the parsed survey as it is, where the default would set `id` to the document's key.
    toRecord: (survey) => survey,
    describeInvalid: (id) => `Surveys ${id} has invalid format`,
    errorText: 'Could not subscribe to Surveys in Firestore',
    onUpdate: (surveys) => dispatch(loadSurveys(surveys)),
  });
