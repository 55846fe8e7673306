/*
 * Derives each member's visible status from stored documents and from the calls under way, which
 * are held only in memory. Calls, switches, follow-ups and changes in `users` all lead to
 * `#publish`, which works out the status anew and writes it if there is something to change.
 * Accounts with `hasZelPbx` get it on the member's webuser document; for the others
 * `#publishClassic` also repeats it in the member's channels. `takesCalls` reads the same
 * documents to decide whether a call may reach somebody.
 */
import type { Direction } from '@/renderer/data';
import type { Person } from '../backEnd';
import type { DocumentBackEnd } from '../documents';
import type { Leg } from '../pbx/calls/Leg';

type Member = Pick<Person, 'accountId' | 'webUserId'>;
type Activity = { isActive?: boolean; validUntil?: Date | null } | undefined;
type OwnCall = { webUserId: string; leg: Leg; direction: Direction };

const webuserPath = ({ accountId, webUserId }: Member) => `Accounts/${accountId}/webusers/${webUserId}`;
const channelsPath = ({ accountId }: Member) => `Accounts/${accountId}/channels`;

/** Works out what colleagues see of somebody, from their calls, switches and follow-up, and writes it down. */
export class Presence {
  readonly #documents: DocumentBackEnd;
  readonly #people: readonly Person[];
  /**
   * Holds one object for each call, so a user can have several at once and the end of one removes
   * only that one.
   */
  readonly #calls = new Set<OwnCall>();
  /** The users of the classic PBX whose document says busy. */
  readonly #busyUids: Set<string>;

  constructor(documents: DocumentBackEnd, people: readonly Person[]) {
    this.#documents = documents;
    this.#people = people;
    // Read from the documents first, so that a switch that was on before the start doesn't pass
    // for one just turned on, which would log the user out of the channels again.
    this.#busyUids = new Set(
      people.map(({ uid }) => uid).filter((uid) => documents.get(`users/${uid}`)?.isDnd),
    );
    for (const accountId of new Set(people.map((person) => person.accountId))) {
      for (const { id } of documents.list(`Accounts/${accountId}/webusers`)) {
        // Timers end with the process, so each stored follow-up gets a new one. If its end has
        // passed meanwhile, the delay is negative and it ends almost at once.
        this.#endFollowUpInTime({ accountId, webUserId: id });
      }
    }
    // Whoever was in a call when the service was killed no longer is.
    for (const person of people) this.#publish(person);
    this.#followBusySwitches();
    documents.onChange((collections) => collections.includes('users') && this.#followBusySwitches());
  }

  /** Ringing, in a call, and after a contact center's call in follow-up. */
  follow(
    leg: Leg,
    { person, direction, channelId }: { person: Person; direction: Direction; channelId?: string },
  ) {
    const call = { webUserId: person.webUserId, leg, direction };
    this.#calls.add(call);
    this.#publish(person);
    void leg.answered.then(() => this.#publish(person));
    void leg.ended.then(() => {
      // Removed before the status is worked out below, or the ended call would still count as
      // busy.
      this.#calls.delete(call);
      const channel = channelId ? this.#documents.get(`${channelsPath(person)}/${channelId}`) : undefined;
      const isQueueCall =
        channel?.channelType === 'contact_center' && direction === 'INCOMING' && leg.isAnswered;
      // A `followUpTime` of 30 gives a follow-up that ends 30 seconds from now. A missing one
      // becomes NaN, which is not above 0, so the member is just published without the call.
      const seconds = isQueueCall && this.#hasZelPbx(person) ? Number(channel.followUpTime) : 0;
      if (seconds > 0) this.setFollowUp(person, new Date(Date.now() + seconds * 1000));
      else this.#publish(person);
    });
  }

  /** Whether a softphone is registered with the zel PBX. */
  setConnected(member: Member, isConnected: boolean): void {
    this.#publish(member, {}, isConnected);
  }

  setDnd(member: Member, isActive: boolean): void {
    this.#publish(member, { dnd: { isActive } });
  }

  /** Null, or a time that has passed, ends it. */
  setFollowUp(member: Member, validUntil: Date | null): void {
    const isActive = !!validUntil && validUntil.getTime() > Date.now();
    this.#publish(member, { followUp: { isActive, validUntil: isActive ? validUntil : null } });
    this.#endFollowUpInTime(member);
  }

  setDialedIn(member: Member, channelId: string, dialedIn: boolean): void {
    // Written first, because `#publish` reads it back to see whether the member is away from a
    // personal channel.
    this.#documents.update(`${channelsPath(member)}/${channelId}/member-infos/${member.webUserId}`, {
      dialedIn,
    });
    this.#publish(member);
  }

  /** A follow-up keeps only the queues' calls away. */
  takesCalls(member: Member, channelId: string): boolean {
    const channelPath = `${channelsPath(member)}/${channelId}`;
    const { dnd, followUp, userStatus } = this.#documents.get(webuserPath(member)) ?? {};
    const isQueue = this.#documents.get(channelPath)?.channelType === 'contact_center';
    // The zel PBX keeps the switch in `dnd`, the classic one shows it as `userStatus`, so both are
    // asked.
    if ((dnd as Activity)?.isActive || userStatus === 'DND') return false;
    if (isQueue && (followUp as Activity)?.isActive) return false;
    const memberInfo = this.#documents.get(`${channelPath}/member-infos/${member.webUserId}`);
    // Missing information doesn't keep calls away: only an explicit `dialedIn: false` or an empty
    // list of endpoints does.
    return memberInfo?.dialedIn !== false && (memberInfo?.endpointIds as string[] | undefined)?.length !== 0;
  }

  #endFollowUpInTime(member: Member): void {
    const readEnd = () =>
      (this.#documents.get(webuserPath(member))?.followUp as Activity)?.validUntil?.getTime();
    const endMs = readEnd();
    if (!endMs) return;
    // Not among the delayed work, which is done at the end: a follow-up outlives a restart.
    setTimeout(() => {
      // A follow-up that was changed or ended meanwhile has another end stored, and this timer
      // then leaves it alone.
      if (readEnd() === endMs) this.setFollowUp(member, null);
    }, endMs - Date.now()).unref();
  }

  /** On the classic PBX the app writes the switch itself. Turning it on logs the user out of the shared channels. */
  #followBusySwitches(): void {
    for (const person of this.#people.filter((each) => !this.#hasZelPbx(each))) {
      const isBusy = !!this.#documents.get(`users/${person.uid}`)?.isDnd;
      const wasBusy = this.#busyUids.has(person.uid);
      if (isBusy) this.#busyUids.add(person.uid);
      else this.#busyUids.delete(person.uid);
      // Only the step from off to on logs the user out. While the switch stays on, channels joined
      // again since then are left as they are.
      for (const { path, channel } of isBusy && !wasBusy ? this.#memberInfosOf(person) : []) {
        if (channel.type !== 'private') this.#documents.update(path, { dialedIn: false });
      }
      this.#publish(person);
    }
  }

  #publish(member: Member, changes: Record<string, unknown> = {}, isConnected?: boolean): void {
    const stored = this.#documents.get(webuserPath(member));
    if (!stored) return;
    if (!this.#hasZelPbx(member)) {
      this.#publishClassic(member, stored.userStatus);
      return;
    }
    // The changes are laid over the stored values, so the new status already takes account of what
    // is written along with it.
    const { dnd, followUp } = { ...stored, ...changes } as Record<string, Activity>;
    const isAway = () =>
      this.#memberInfosOf(member).some(
        ({ channel, info }) => channel.channelType === 'personal' && !info.dialedIn,
      );
    // The first that applies wins: somebody in a call with do-not-disturb on shows as BUSY, and as
    // DND once the call is over. If the caller says nothing about the connection, any stored
    // status but OFFLINE counts as connected.
    const zelPbxStatus =
      this.#callStatusOf(member) ||
      (dnd?.isActive && 'DND') ||
      (!(isConnected ?? stored.zelPbxStatus !== 'OFFLINE') && 'OFFLINE') ||
      (followUp?.isActive && 'FOLLOW_UP') ||
      (isAway() ? 'PERSONALLY_NOT_AVAILABLE' : 'ONLINE');
    const isNew = zelPbxStatus !== stored.zelPbxStatus;
    // Changes are written even if the status stays the same, as when do-not-disturb is turned on
    // during a call.
    if (!isNew && Object.keys(changes).length === 0) return;
    this.#documents.update(webuserPath(member), {
      ...changes,
      zelPbxStatus,
      zelPbxStatusValidUntil: (zelPbxStatus === 'FOLLOW_UP' && followUp?.validUntil) || null,
      ...(isNew && { zelPbxStatusLastUpdatedAt: new Date() }),
    });
  }

  /** The classic PBX repeats the presence in each of the member's channels. */
  #publishClassic(member: Member, storedStatus: unknown): void {
    const uid = this.#people.find(({ webUserId }) => webUserId === member.webUserId)?.uid ?? '';
    const status = this.#callStatusOf(member) ?? (this.#busyUids.has(uid) ? 'DND' : 'ONLINE');
    // The webuser document says IN_CALL where the channels say BUSY; the other statuses have the
    // same name in both.
    const userStatus = status === 'BUSY' ? 'IN_CALL' : status;
    if (userStatus === storedStatus) return;
    this.#documents.update(webuserPath(member), { userStatus });
    for (const { path } of this.#memberInfosOf(member)) this.#documents.update(path, { status });
  }

  #callStatusOf({ webUserId }: Member): 'BUSY' | 'RINGING' | undefined {
    const calls = [...this.#calls].filter((call) => call.webUserId === webUserId);
    if (calls.length === 0) return undefined;
    // An outgoing call counts as busy from its start, an incoming one once it is answered. One
    // such call outweighs others that still ring.
    return calls.some(({ leg, direction }) => leg.isAnswered || direction === 'OUTGOING')
      ? 'BUSY'
      : 'RINGING';
  }

  /**
   * Leaves out channels that have no entry for the member, so each path returned belongs to an
   * existing document.
   */
  #memberInfosOf(member: Member) {
    return this.#documents.list(channelsPath(member)).flatMap(({ id, data: channel }) => {
      const path = `${channelsPath(member)}/${id}/member-infos/${member.webUserId}`;
      const info = this.#documents.get(path);
      return info ? [{ path, channel, info }] : [];
    });
  }

  #hasZelPbx({ accountId }: Member): boolean {
    // An account without a document of flags counts as one on the classic PBX.
    return !!this.#documents.get(`AccountFeatureFlags/${accountId}`)?.hasZelPbx;
  }
}
