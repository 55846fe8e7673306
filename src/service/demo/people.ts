import type { Person } from '../backEnd';

export interface DemoPerson extends Person {
  firstName: string;
  lastName: string;
  company: string;
  /** Told beside the name on the login page. */
  role: string;
}

/** Lighting makers in Hamburg, on the zel PBX. */
export const NORDHAUS = { accountId: '4712300', company: 'Nordhaus Leuchten' };
/** Joiners in Bristol, on the classic PBX. */
export const HARPER = { accountId: '4498100', company: 'Harper & Reed Joinery' };

/** Everybody who can sign in. */
export const PEOPLE: readonly DemoPerson[] = [
  {
    ...NORDHAUS,
    uid: 'lena-brandt',
    webUserId: 'w101',
    firstName: 'Lena',
    lastName: 'Brandt',
    email: 'lena.brandt@nordhaus.example',
    role: 'Customer service, administrator',
  },
  {
    ...NORDHAUS,
    uid: 'mats-olsen',
    webUserId: 'w102',
    firstName: 'Mats',
    lastName: 'Olsen',
    email: 'mats.olsen@nordhaus.example',
    role: 'Technical support',
  },
  {
    ...HARPER,
    uid: 'emily-carter',
    webUserId: 'w201',
    firstName: 'Emily',
    lastName: 'Carter',
    email: 'emily.carter@harper-reed.example',
    role: 'Office, administrator',
  },
  {
    ...HARPER,
    uid: 'tom-hughes',
    webUserId: 'w202',
    firstName: 'Tom',
    lastName: 'Hughes',
    email: 'tom.hughes@harper-reed.example',
    role: 'Workshop',
  },
];
