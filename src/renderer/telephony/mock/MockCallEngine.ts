/*
 * Gives tests a call engine that hands out mock session managers and mock call models and answers
 * questions about phone and device with fixed values. A test feeds events through the session
 * manager kept here and then watches the model. Dialling only moves the model to Ringing; the test
 * brings about what follows.
 */
import type { CallEngine, CallEvent, CreateCallModelOptions, SessionManagerCallbacks } from '../contracts';
import { CallModelState } from '../vocabulary';
import { MockCallModel } from './MockCallModel';
import { MockSessionManager } from './MockSessionManager';

const createMockId = () => `mock-${crypto.randomUUID()}`;

/** An engine without service, network or audio, whose calls a test drives. */
export class MockCallEngine implements CallEngine {
  readonly kind = 'mock-engine';
  sessionManager: MockSessionManager | undefined;

  createSessionManager(callbacks: SessionManagerCallbacks): MockSessionManager {
    // Kept so that a test can reach it; a second call replaces the first one here.
    this.sessionManager = new MockSessionManager(callbacks);
    return this.sessionManager;
  }

  createCallModel({ callEvent, inboxEventIdentifier }: CreateCallModelOptions): MockCallModel {
    return new MockCallModel(callEvent, inboxEventIdentifier);
  }

  async dial(_sessionManager: unknown, callModel: unknown, _callEvent: CallEvent): Promise<void> {
    // A model of another class is left untouched, and the promise resolves all the same.
    if (callModel instanceof MockCallModel) callModel.setState(CallModelState.Ringing);
  }

  resolvePhone() {
    return { callerId: 'anonymous', phoneId: 'mock-phone-id' };
  }

  resolveDeviceId() {
    return 'mock-device-id';
  }

  createCallId() {
    return createMockId();
  }

  createSessionId() {
    return createMockId();
  }
}
