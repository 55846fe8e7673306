import { z } from 'zod';
import { readLoginUserId } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { type PlanDocument, PlanDocumentSchema, UserDocumentSchema } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import type { User } from '../documents/users';

type SessionDocuments = { user: User; plan: PlanDocument };

/** What the first view and a ringing call read. The whole document can hold a SIP password and private notes. */
const KeptUserSchema = UserDocumentSchema.pick({
  locale: true,
  product: true,
  isDnd: true,
  createdAt: true,
  email: true,
  firstName: true,
  lastName: true,
  avatarUrl: true,
  onboarding: true,
  plan: true,
  masterSipId: true,
  webUserId: true,
  contactNameFormat: true,
  sortContactsBy: true,
  assistantIds: true,
  hasCallTranscription: true,
  hasCallSummary: true,
});

const StartCacheSchema = z.object({ userId: z.string(), user: UserDocumentSchema, plan: PlanDocumentSchema });

/** The documents that the server last confirmed for this user, to draw the main view with until it does so again. */
export function readStartCache(userId: string): SessionDocuments | undefined {
  try {
    const { data } = StartCacheSchema.safeParse(JSON.parse(localStore.getItem('startCache') ?? 'null'));
    if (data?.userId !== userId || data.plan.id !== data.user.plan) return undefined;
    return { user: { ...data.user, id: userId }, plan: data.plan };
  } catch {
    return undefined;
  }
}

export function writeStartCache({ user, plan }: SessionDocuments): void {
  // Another window may have signed out, or in as somebody else, a moment before this one learns of it.
  if (readLoginUserId() !== user.id) return;
  if (plan.id !== user.plan || !user.onboarding.completed) {
    localStore.removeItem('startCache');
    return;
  }
  try {
    localStore.setItem(
      'startCache',
      JSON.stringify({ userId: user.id, user: KeptUserSchema.parse(user), plan }),
    );
  } catch (error) {
    appLogger.warn('Could not keep the documents for the next start', error);
  }
}
