/*
 * One emitter for all importers, so that `restartPage` reaches listeners elsewhere.
 */
import EventEmitter from 'eventemitter3';
import type { SettingsEvents } from './platform';

export const settingsEvents = new EventEmitter<SettingsEvents>();
