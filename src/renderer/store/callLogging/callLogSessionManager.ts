import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import { wait } from '@/renderer/core/waiting';
import type { UserDocument } from '@/renderer/data';
import { appStore } from '../appStore';
import { findIntegrationByName, integrationHasGrant } from '../records/integrations';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { CallLogSession, type PublishOptions } from './CallLogSession';
import type { CrmProfile } from './RecordSearch';
import { findLeftCallLog, isDue, listUnsentCallLogs, sendUnsentCallLog } from './unsentCallLogs';

/** A window that gets a lock right after another may still read the local storage as it was before. */
const STORAGE_DELAY_MS = 200;

type UserSettings = Pick<UserDocument, 'defaultCallLoggingEntityTypes' | 'integrationConfiguration'>;

/** The logs of the calls that are running, in review or not yet through to the platform, by session id. */
class CallLogSessionManager {
  readonly #sessions = new Map<string, CallLogSession>();
  readonly #listeners = new Set<() => void>();
  #userSettings: UserSettings = { integrationConfiguration: {} };

  setUserSettings(settings: UserSettings): void {
    this.#userSettings = settings;
    for (const session of this.#sessions.values()) if (!session.isPublishing) session.catchUpWithCrm();
  }

  getSession(sessionId: string): CallLogSession | undefined {
    return this.#sessions.get(sessionId);
  }

  /** The call's session, which is created if it has none. */
  initCallLogSession(identifier: CallLogIdentifier, call: CallRecord): CallLogSession {
    const existing = this.#sessions.get(identifier.sessionId);
    if (existing) return existing;
    const session = new CallLogSession(identifier, call, this.#getCrmProfile);
    this.#sessions.set(identifier.sessionId, session);
    this.#tellListeners();
    return session;
  }

  /** Only a session that got through is dropped. Rejects when the push fails. */
  async publishSession(sessionId: string, options?: PublishOptions): Promise<void> {
    await this.#sessions.get(sessionId)?.publish(options);
    this.clearCallLogSession(sessionId);
  }

  clearCallLogSession(sessionId: string): void {
    this.#sessions.get(sessionId)?.dispose();
    this.#sessions.delete(sessionId);
    this.#tellListeners();
  }

  /** Its user has deleted the call with its notes. A log that a CRM gets stays. */
  forgetDeletedCall(sessionId: string): void {
    const session = this.#sessions.get(sessionId);
    session?.setCallDeleted(true);
    if (!session?.canBeSaved) this.clearCallLogSession(sessionId);
  }

  /** The calls that are over, and whose logs haven't got through. */
  listEndedCalls(): string[] {
    return [...this.#sessions].filter(([, { call }]) => call.terminatedAt).map(([sessionId]) => sessionId);
  }

  async publishRunningCalls(): Promise<void> {
    const running = [...this.#sessions.values()].filter(
      ({ call, isRinging }) => !call.terminatedAt && !isRinging,
    );
    await Promise.allSettled(running.map((session) => session.publishInMidCall()));
  }

  /** Tells when a call gets its session or loses it. */
  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  /** Not at once: a view may create the session while it is drawn. */
  #tellListeners(): void {
    queueMicrotask(() => {
      for (const listener of this.#listeners) listener();
    });
  }

  /** A note that hasn't reached the platform, and so is newer than the stored one. */
  async findUnsentNote(identifier: CallLogIdentifier): Promise<string | undefined> {
    const written = this.getSession(identifier.sessionId)?.getViewState().note;
    return written || (await findLeftCallLog(identifier))?.changes.note;
  }

  /** For the end of the sign-in, which the page outlives. A push that is under way may still get through. */
  endSessions(): void {
    for (const [sessionId, session] of this.#sessions) {
      const abandon = () => {
        session.abandon();
        this.#sessions.delete(sessionId);
      };
      if (session.isPublishing) session.publish().then(abandon, abandon);
      else abandon();
    }
  }

  /**
   * Sends what no window is writing any more, from one window at a time: all that is due, or the log of one call at once.
   */
  async sendUnsent(author: Pick<CallLogIdentifier, 'accountId' | 'owner'>, callId?: string): Promise<void> {
    const listWaiting = () =>
      listUnsentCallLogs(author).filter((log) => (callId ? log.sessionId === callId : isDue(log)));
    if (listWaiting().length === 0) return;
    await navigator.locks.request('unsent-call-logs', async () => {
      await Promise.all(
        listWaiting().map(({ sessionId, channelId }) =>
          sendUnsentCallLog({ ...author, sessionId, channelId }, this.#getCrmProfile),
        ),
      );
      await wait(STORAGE_DELAY_MS);
    });
  }

  readonly #getCrmProfile = (name: string): CrmProfile | undefined => {
    const { supportedIntegrations, grantedFeaturesByIntegration } = appStore.getState().integrations;
    const integration = findIntegrationByName(supportedIntegrations, name);
    if (!integration) return undefined;
    const { features } = integration;
    const { defaultCallLoggingEntityTypes, integrationConfiguration } = this.#userSettings;
    const hasCallEventGrant = integrationHasGrant(name, 'CALL_EVENT', grantedFeaturesByIntegration);
    return {
      integration,
      hasCallEventGrant,
      userCanCallLog: hasCallEventGrant && features.includes('EVENT_CALL_INTEGRATION_ENTITIES_CREATE'),
      userCanCreateTask:
        integrationHasGrant(name, 'TASK', grantedFeaturesByIntegration) && features.includes('TASK_CREATE'),
      defaultEntityTypes: defaultCallLoggingEntityTypes?.[name] ?? [],
      shouldIncludeSummary: integrationConfiguration[name]?.summaryAutoPushEnabled === true,
    };
  };
}

export const callLogSessionManager = new CallLogSessionManager();
