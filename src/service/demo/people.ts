import type { Person } from '../backEnd';

/** Lighting makers in Hamburg, on the zel PBX. */
export const NORDHAUS = { accountId: '4712300', company: 'Nordhaus Leuchten' };
/** Joiners in Bristol, on the classic PBX. */
export const HARPER = { accountId: '4498100', company: 'Harper & Reed Joinery' };

export interface Colleague {
  webUserId: string;
  accountId: string;
  company: string;
  firstName: string;
  lastName: string;
  email: string;
  role: string;
  isAdmin?: boolean;
  /** Hasn't been through the setup yet. */
  isNew?: boolean;
  /** Sees what is for test accounts only, such as the follow-up panel. */
  isTester?: boolean;
  /** Is on the free plan, which has no AI. */
  hasFreePlan?: boolean;
  /** Of the plan's AI-powered conversations this month. */
  usedCallBoosts?: number;
  statusNote?: string;
  /** Presence at the start; the text is the same on both PBXs unless it says otherwise. */
  status: 'OFFLINE' | 'DND' | 'BUSY' | 'ONLINE' | 'RINGING' | 'FOLLOW_UP';
}

export type DemoPerson = Person & Colleague;

const create = (
  account: typeof NORDHAUS,
  webUserId: string,
  name: string,
  role: string,
  status: Colleague['status'],
  more: Partial<Colleague> = {},
): Colleague => {
  const [firstName, lastName] = name.split(' ') as [string, string];
  const domain = account === NORDHAUS ? 'nordhaus.example' : 'harper-reed.example';
  const email = `${firstName}.${lastName}@${domain}`.toLowerCase().replace('ü', 'ue');
  return { ...account, webUserId, firstName, lastName, email, role, status, ...more };
};

export const COLLEAGUES: readonly Colleague[] = [
  create(NORDHAUS, 'w101', 'Lena Brandt', 'Customer service, administrator', 'ONLINE', { isAdmin: true }),
  create(NORDHAUS, 'w102', 'Mats Olsen', 'Technical support', 'ONLINE', {
    isTester: true,
    statusNote: 'In the workshop',
  }),
  create(NORDHAUS, 'w103', 'Derya Aydin', 'Sales', 'BUSY'),
  create(NORDHAUS, 'w104', 'Henning Kruse', 'Orders and dispatch', 'ONLINE'),
  create(NORDHAUS, 'w105', 'Paula Reimers', 'Lighting design', 'DND', {
    statusNote: 'Back at 3 pm',
  }),
  create(NORDHAUS, 'w106', 'Samuel Adjei', 'Technical support', 'FOLLOW_UP'),
  create(NORDHAUS, 'w107', 'Ida Lindqvist', 'Showroom, first day', 'OFFLINE', {
    isNew: true,
  }),
  create(NORDHAUS, 'w108', 'Piotr Nowak', 'Purchasing', 'OFFLINE'),
  create(HARPER, 'w201', 'Emily Carter', 'Office, administrator', 'ONLINE', { isAdmin: true }),
  create(HARPER, 'w202', 'Tom Hughes', 'Workshop', 'ONLINE', {
    statusNote: 'Saw is running',
    usedCallBoosts: 98,
  }),
  create(HARPER, 'w203', 'Grace Okafor', 'Estimates', 'BUSY'),
  create(HARPER, 'w204', 'Callum Price', 'Deliveries, free plan', 'OFFLINE', { hasFreePlan: true }),
];

const MAY_SIGN_IN = ['w101', 'w102', 'w107', 'w201', 'w202', 'w204'];

/** Everybody who can sign in. */
export const PEOPLE: readonly DemoPerson[] = COLLEAGUES.filter(({ webUserId }) =>
  MAY_SIGN_IN.includes(webUserId),
).map((colleague) => ({
  ...colleague,
  uid: `${colleague.firstName}-${colleague.lastName}`.toLowerCase(),
}));
