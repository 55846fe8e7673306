/*
 * Takes the statistics reducer through a load, a refresh and the refresh's failure, and checks for
 * each request that the loaded body survives.
 */
import { expect, test } from 'vitest';
import {
  fetchCallStatistics,
  getCallForecast,
  getCallForecastHourly,
  statisticsReducer,
} from './statisticsSlice';

test.each([
  { request: fetchCallStatistics, field: 'statistics', showsRefresh: true },
  { request: getCallForecast, field: 'forecast', showsRefresh: false },
  { request: getCallForecastHourly, field: 'forecastHourly', showsRefresh: false },
])('$field stays through a refresh that fails', ({ request, field, showsRefresh }) => {
  // With `undefined` as the state, the reducer starts from its initial state. The actions are made
  // by hand, so neither store nor gateway is involved.
  const loaded = statisticsReducer(undefined, request.fulfilled({ calls: 3 }, 'first'));
  const refreshing = statisticsReducer(loaded, request.pending('second'));
  // The forecasts have a body by now, so only the summary's flag goes back to true.
  expect(refreshing).toMatchObject({ [field]: { calls: 3 }, [`${field}Loading`]: showsRefresh });
  const failed = statisticsReducer(refreshing, request.rejected(new Error('offline'), 'second'));
  expect(failed).toMatchObject({ [field]: { calls: 3 }, [`${field}Loading`]: false });
});
