/*
 * Holds the demo's two phone assistants and their conversations and writes them to two places.
 * seedAssistants puts the configurations, agents and results into documents, and seedTranscripts
 * puts the text files into storage. Both work from CONVERSATIONS, and the conversation's id joins
 * a result to its transcript. Times are given as minutes or days before the moment of seeding, so
 * the data looks recent whenever it is created.
 */
import { type AssistantFeedback, TRANSCRIPTS_BUCKET } from '@/renderer/data';
import type { Documents } from '../backEnd';
import type { StorageBackEnd } from '../storage';
import { daysAgo, minutesAgo } from './time';

/**
 * The ids have to be keys of ASSISTANTS. They are plain strings here, so the compiler doesn't
 * check them as it does assistantId in a conversation.
 */
export const ASSISTANT_RIGHTS: Record<
  string,
  { assistantIds: string[]; canSeeAssistantTranscripts?: boolean }
> = {
  'lena-brandt': { assistantIds: ['empfang', 'service'], canSeeAssistantTranscripts: true },
  'mats-olsen': { assistantIds: ['service'] },
};

/**
 * Fills in the empty taskIds, so that every topic has the same fields; a forwarding topic spreads
 * the result and adds its phone number.
 */
const topic = (label: string, color: string, description: string) => ({
  label,
  color,
  description,
  taskIds: [],
});

/**
 * The keys become document ids and parts of storage paths. The numbers are those of the lines
 * "beratung" and "werkstatt" in the channels, written there without the plus.
 */
const ASSISTANTS = {
  empfang: {
    name: 'Empfang',
    number: '+494066969100',
    agents: [
      { type: 'INTENT_DISCOVERY' },
      {
        type: 'CALLBACK',
        topics: [
          topic('Angebot', 'BLUE', 'Preise und Mengen'),
          topic('Termin', 'PURPLE', 'Beratung im Showroom'),
        ],
      },
      {
        type: 'FAQ',
        items: [
          {
            topic: 'Öffnungszeiten',
            exampleQuestion: 'Wann haben Sie geöffnet?',
            answer: 'Werktags von 9 bis 18 Uhr.',
          },
        ],
      },
    ],
  },
  service: {
    name: 'Service nach Feierabend',
    number: '+494066969150',
    agents: [
      { type: 'CALLBACK', topics: [topic('Lieferung', 'YELLOW', 'Stand einer Bestellung')] },
      {
        type: 'FORWARDING',
        topics: [{ ...topic('Reklamation', 'RED', 'Defekte Leuchten'), phoneNumber: '+494066969150' }],
      },
    ],
  },
};

/**
 * What is left out decides the form of the result: without a number it is a chat, without a
 * request it has no file, without isDone it is open.
 */
type Conversation = {
  id: string;
  assistantId: keyof typeof ASSISTANTS;
  /**
   * How long ago it took place: 1650 is one day, three and a half hours.
   */
  minutes: number;
  /**
   * Needed wherever there is a request, because the transcript uses it as the speaker's name and
   * in a sentence.
   */
  name?: string;
  /** Without one it was a chat. */
  number?: string;
  primaryTopic: string;
  /** What the caller said first; without it there is no transcript. */
  request?: string;
  /**
   * Labels and values as they are shown; their order here is the order in the result.
   */
  details?: Record<string, string>;
  topics?: string[];
  keyPoints?: string[];
  isDone?: boolean;
  note?: string;
  feedback?: AssistantFeedback;
};

/**
 * Newest first. Between them the entries cover a call, a chat, an anonymous caller without a
 * transcript, open and done ones, and feedback with and without a comment.
 */
const CONVERSATIONS: Conversation[] = [
  {
    id: 'waiting-room',
    assistantId: 'empfang',
    minutes: 25,
    name: 'Özlem Übelacker',
    number: '+498999998990',
    primaryTopic: 'Angebot',
    request: 'Wir brauchen zwölf blendfreie Deckenleuchten für unser Wartezimmer, am liebsten dimmbar.',
    details: { Firma: 'Ärztehaus Süd', Stückzahl: '12', Rückruf: 'Morgen zwischen 12 und 14 Uhr' },
    topics: ['Deckenleuchten', 'Wartezimmer', 'Dimmbar'],
    keyPoints: [
      'Möchte ein Angebot über zwölf dimmbare Deckenleuchten.',
      'Das Licht darf Patienten nicht blenden.',
    ],
  },
  {
    id: 'flicker',
    assistantId: 'service',
    minutes: 140,
    name: 'Jonas Feldkamp',
    number: '+494066969871',
    primaryTopic: 'Reklamation',
    request: 'Die Pendelleuchte aus Auftrag 48213 flackert, sobald man sie dimmt.',
    details: { Auftragsnummer: '48213', Produkt: 'Pendelleuchte Elbe 60' },
    topics: ['Flackern', 'Garantie'],
    keyPoints: ['Die Leuchte flackert beim Dimmen.', 'Vor drei Wochen geliefert; wünscht einen Austausch.'],
    note: '<p>Nach dem Modell des Dimmers fragen.</p>',
  },
  {
    id: 'chat',
    assistantId: 'empfang',
    minutes: 380,
    name: 'Birte Hansen',
    primaryTopic: 'Termin',
    request: 'Kann ich am Samstag zur Lichtberatung in den Showroom kommen?',
    details: { 'E-Mail': 'birte.hansen@mail.example', Wunschtermin: 'Samstag, 11 Uhr' },
    topics: ['Showroom'],
    keyPoints: ['Möchte am Samstagvormittag beraten werden.'],
  },
  { id: 'hung-up', assistantId: 'service', minutes: 1100, number: 'ANONYMOUS', primaryTopic: 'Sonstiges' },
  {
    id: 'abroad',
    assistantId: 'service',
    minutes: 1650,
    name: 'Émile Étienne',
    number: '+33199001234',
    primaryTopic: 'Lieferung',
    request: 'Wann kommen die Wandleuchten aus Auftrag 47902 in Paris an?',
    details: { Auftragsnummer: '47902' },
    topics: ['Liefertermin', 'Ausland'],
    keyPoints: ['Braucht den Liefertermin, um den Elektriker zu bestellen.'],
    feedback: { rating: 0, comment: 'Die Lieferadresse fehlt.' },
  },
  {
    id: 'gallery',
    assistantId: 'empfang',
    minutes: 2900,
    name: 'Karla Mertens',
    number: '+496990009990',
    primaryTopic: 'Angebot',
    request: 'Für die neue Ausstellung suchen wir Strahler mit sehr guter Farbwiedergabe.',
    details: { Firma: 'Zollhaus Galerie' },
    topics: ['Strahler', 'Ausstellung'],
    keyPoints: ['Sucht Strahler für drei Ausstellungsräume.'],
    isDone: true,
    note: '<p>Angebot ist verschickt.</p>',
    feedback: { rating: 1, comment: null },
  },
  {
    id: 'broken-glass',
    assistantId: 'service',
    minutes: 5800,
    name: 'Arne Dircks',
    number: '+494066969872',
    primaryTopic: 'Reklamation',
    request: 'Ein Glasschirm kam zerbrochen an.',
    topics: ['Transportschaden'],
    keyPoints: ['Bittet um einen neuen Glasschirm.'],
    isDone: true,
  },
];

/**
 * Builds the stored result from the short form above. Optional parts stay undefined when the
 * conversation lacks them, while results is always a list.
 */
function createResult(conversation: Conversation) {
  const { id, assistantId, minutes, name, number, primaryTopic, details, topics, keyPoints, note, feedback } =
    conversation;
  // Taken once, so that the result and its note carry exactly the same time.
  const createdAt = minutesAgo(minutes);
  return {
    sessionId: id,
    createdAt,
    state: conversation.isDone ? 'DONE' : 'OPEN',
    primaryTopic,
    results: Object.entries({ ...(name && { Name: name }), ...details }).map(([label, value]) => ({
      label,
      value,
    })),
    topics,
    keyPoints,
    participantInfo: { name },
    channelInfo: number
      ? { type: 'PHONE', sourcePhoneNumber: number, destinationPhoneNumber: ASSISTANTS[assistantId].number }
      : { type: 'CHAT' },
    files: conversation.request && { transcriptDocId: id },
    note: note && { content: note, createdAt, updatedAt: createdAt },
    feedback,
  };
}

export function seedAssistants(documents: Documents) {
  // One revision for all agents: created 90 days ago, changed 12 days ago.
  const revision = { version: 1, createdAt: daysAgo(90), updatedAt: daysAgo(12) };
  for (const [id, { name, agents }] of Object.entries(ASSISTANTS)) {
    documents.set(`AssistantConfigs/${id}`, { name });
    for (const agent of agents) {
      // The type in lower case is the document's id, as in "intent_discovery", so an assistant can
      // have one agent of each type; a second would land on the same path.
      documents.set(`AssistantConfigs/${id}/Agents/${agent.type.toLowerCase()}`, { ...revision, ...agent });
    }
  }
  for (const conversation of CONVERSATIONS) {
    documents.set(
      `AssistantConfigs/${conversation.assistantId}/Results/${conversation.id}`,
      createResult(conversation),
    );
  }
}

export function seedTranscripts(storage: StorageBackEnd) {
  for (const { id, assistantId, name, request } of CONVERSATIONS) {
    // Leaves out "hung-up", so seven conversations give six files.
    if (!request) continue;
    // One line for each turn, with the speaker before the colon; only the second line differs in
    // substance from one conversation to the next.
    const lines = [
      'Agent: Nordhaus Leuchten, guten Tag. Was kann ich für Sie tun?',
      `${name}: ${request}`,
      'Agent: Das habe ich notiert. Mit wem spreche ich?',
      `${name}: Mit ${name}.`,
      'Agent: Vielen Dank. Wir melden uns so bald wie möglich bei Ihnen.',
    ];
    storage.put(`${TRANSCRIPTS_BUCKET}/transcripts/${assistantId}/${id}.txt`, Buffer.from(lines.join('\n')), {
      contentType: 'text/plain; charset=utf-8',
    });
  }
}
