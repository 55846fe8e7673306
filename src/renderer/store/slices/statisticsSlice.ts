/*
 * Loads the call summary and two call forecasts from the gateway and keeps each body beside a
 * loading flag of its own. Each thunk fetches one path through `get`, and the reducer follows its
 * pending, fulfilled and rejected actions. The three requests share no field, so one can fail
 * while the others go on. A failure reaches the log but not the state: the body from before stays,
 * or null if there was none.
 */
import { createAsyncThunk, createSlice } from '@reduxjs/toolkit';
import { createGatewayClient } from '@/renderer/core/http';
import { appLogger } from '@/renderer/core/logging';

export type ForecastFrequency = 'SECONDLY' | 'MINUTELY' | 'HOURLY' | 'DAILY' | 'MONTHLY' | 'YEARLY';

/** The bodies are kept as the gateway sends them. */
type StatisticsState = {
  statistics: unknown;
  forecast: unknown;
  forecastHourly: unknown;
  statisticsLoading: boolean;
  forecastLoading: boolean;
  forecastHourlyLoading: boolean;
};

/**
 * Makes a client for each request and hands on the body alone. Nothing is caught here, so a
 * failure of either await ends in the thunk's `rejected` action.
 */
const get = async (path: string): Promise<unknown> => (await (await createGatewayClient({})).get(path)).data;

export const fetchCallStatistics = createAsyncThunk('statistics/fetchCallStatistics', () =>
  get('/stats/calls/summary'),
);
export const getCallForecast = createAsyncThunk('statistics/getCallForecast', () =>
  get('/stats/calls/forecast'),
);
export const getCallForecastHourly = createAsyncThunk('statistics/getCallForecastHourly', () =>
  get(`/stats/calls/forecast?frequency=${'HOURLY' satisfies ForecastFrequency}`),
);

/**
 * The flags are true before any request is sent and turn false only when one has ended, well or
 * not.
 */
const initialState: StatisticsState = {
  statistics: null,
  forecast: null,
  forecastHourly: null,
  statisticsLoading: true,
  forecastLoading: true,
  forecastHourlyLoading: true,
};

const statisticsSlice = createSlice({
  name: 'statistics',
  initialState,
  reducers: {},
  extraReducers: (builder) =>
    builder
      .addCase(fetchCallStatistics.pending, (state) => {
        // Unlike with the forecasts, a refresh sets this flag even while an earlier summary is
        // there.
        state.statisticsLoading = true;
      })
      .addCase(fetchCallStatistics.fulfilled, (state, { payload }) => {
        state.statistics = payload;
        state.statisticsLoading = false;
      })
      .addCase(fetchCallStatistics.rejected, (state, { error }) => {
        // Without this the flag would stay true after a failure. `error` is the plain,
        // serializable object that Redux Toolkit makes of what was thrown.
        state.statisticsLoading = false;
        appLogger.log('Error loading statistics', error);
      })
      // A refresh keeps showing the forecast that is there.
      .addCase(getCallForecast.pending, (state) => {
        if (state.forecast === null) state.forecastLoading = true;
      })
      .addCase(getCallForecast.fulfilled, (state, { payload }) => {
        state.forecast = payload;
        state.forecastLoading = false;
      })
      .addCase(getCallForecast.rejected, (state, { error }) => {
        state.forecastLoading = false;
        appLogger.log('Error loading forecast', error);
      })
      .addCase(getCallForecastHourly.pending, (state) => {
        // After a failed first load the body is still null, so the next attempt counts as loading
        // again.
        if (state.forecastHourly === null) state.forecastHourlyLoading = true;
      })
      .addCase(getCallForecastHourly.fulfilled, (state, { payload }) => {
        state.forecastHourly = payload;
        state.forecastHourlyLoading = false;
      })
      .addCase(getCallForecastHourly.rejected, (state, { error }) => {
        state.forecastHourlyLoading = false;
        appLogger.log('Error loading forecast', error);
      }),
});

export const statisticsReducer = statisticsSlice.reducer;
