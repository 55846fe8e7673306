export interface Conversation {
  headline: string;
  topics: string[];
  /**
   * Becomes the field text of the summary result, where topics and keyPoints join it; the headline
   * goes into a result of its own.
   */
  summary: string;
  keyPoints: string[];
  /** In turns, the other party first. */
  turns: string[];
  /**
   * Left out when the talk stays on business. describeConversation then returns an empty list,
   * still with the status success; otherwise the list has one item with the id small-talk-1,
   * neither pinned nor dismissed.
   */
  smallTalk?: { topic: string; description: string };
  todos?: string[];
}

/**
 * Calls for accounts whose home is DE. Even positions in turns belong to the other party and odd
 * ones to the account's side, so a single turn inserted in the middle swaps the speakers of those
 * after it; insert them in pairs. The pendant call has eight turns, which gives the other party
 * four sentences, at 0, 2, 4 and 6. Smart answers are taken from these in order, so a fifth
 * question would get the first sentence again.
 */
const LIGHTING: Conversation[] = [
  {
    headline: 'Pendant lights for the reading room',
    topics: ['Quote', 'Pendants', 'Dimming'],
    summary:
      'The library wants twelve pendant lights for its reading room. They must dim without flicker and hang 2.4 m above the tables.',
    keyPoints: [
      'Twelve pendants in brushed brass',
      'Dimming through the existing building control',
      'Quote needed before the council meets on the 14th',
    ],
    turns: [
      'Good morning, I am calling about the pendants for our reading room.',
      'Good morning! Is that the room with the long oak tables?',
      'Exactly. We settled on twelve of them, in brass, but they have to dim properly.',
      'They do, down to one percent. Do you have a building control in place?',
      'We do, the electrician put it in last year.',
      'Then I will add the matching drivers to the quote. When do you need it?',
      'Before the fourteenth, that is when the council decides.',
      'You will have it on Thursday.',
    ],
    smallTalk: {
      topic: 'Garden',
      description: 'Is building a greenhouse and hopes to plant tomatoes in May.',
    },
    todos: [
      'Send the quote for twelve pendants by Thursday',
      'Ask the electrician for the control’s data sheet',
    ],
  },
  {
    headline: 'Driver buzzes after the power cut',
    topics: ['Complaint', 'Spare part'],
    summary:
      'Since a power cut one driver of the bar lights buzzes. A replacement is covered by the warranty.',
    keyPoints: [
      'One of six drivers buzzes',
      'Installed in March, warranty applies',
      'Replacement goes out today',
    ],
    turns: [
      'Hello, one of the lights above our bar has been humming since last night.',
      'That sounds like its driver. Was there a power cut?',
      'Yes, the whole street was dark for an hour.',
      'Could you read me the number on the small white box?',
      'It says N-D-forty, and then three one seven.',
      'Thank you. That is under warranty, I will send you a new one today.',
      'Wonderful. Can our caretaker change it himself?',
      'He can, it is two clamps. I will put a drawing in the parcel.',
    ],
    todos: ['Send a driver ND-40 with the mounting drawing'],
  },
  {
    headline: 'Delivery moved to Thursday morning',
    topics: ['Delivery', 'Site access'],
    summary:
      'The site is closed on Wednesday. The delivery moves to Thursday between 7 and 9, through the rear gate.',
    keyPoints: ['No access on Wednesday', 'Thursday, 7 to 9, rear gate', 'Ask for Mr Thiele on site'],
    turns: [
      'Hi, it is about tomorrow’s delivery. The site will be closed.',
      'Thanks for the warning. Would Thursday work?',
      'Thursday is good, but before nine, later there is a crane in the way.',
      'Then between seven and nine. Which gate?',
      'The one at the back, and please ask for Mr Thiele.',
      'Noted. I will tell the driver.',
    ],
    todos: ['Tell the driver: rear gate, Mr Thiele'],
  },
  {
    headline: 'Sample case for the hotel lobby',
    topics: ['Samples', 'Hotel', 'Colour temperature'],
    summary:
      'The architect wants to compare 2700 and 3000 kelvin on the lobby’s walnut panels before she decides.',
    keyPoints: [
      'Sample case with both colour temperatures',
      'Walnut panels, matt varnish',
      'Decision after a visit on site',
    ],
    turns: [
      'We are torn between two whites for the lobby.',
      'Twenty-seven hundred and three thousand kelvin?',
      'Yes. On walnut the difference is bigger than I thought.',
      'Shall I send you the sample case? Then you can hold both against the panel.',
      'That would help a lot. Can I keep it until Friday?',
      'Keep it for two weeks if you like.',
    ],
    smallTalk: {
      topic: 'Travel',
      description: 'Comes back from a week in Copenhagen and liked the harbour baths.',
    },
    todos: ['Send the sample case to the architects'],
  },
  {
    headline: 'Invoice with the old address',
    topics: ['Invoice', 'Address change'],
    summary: 'The customer has moved. The last invoice has to be written again with the new address.',
    keyPoints: ['New address since the first of the month', 'Only the last invoice is affected'],
    turns: [
      'Your invoice still carries our old address, and accounting sends it back.',
      'I am sorry about that. Is it only the last one?',
      'Only the last one. We moved on the first.',
      'I will change it and send you a new one within the hour.',
    ],
    todos: ['Correct the address and send the invoice again'],
  },
  {
    headline: 'Emergency lighting for the stage door',
    topics: ['Emergency lighting', 'Inspection'],
    summary:
      'The theatre’s inspection asks for a lit exit sign at the stage door. It has to run for three hours without power.',
    keyPoints: ['Three hours of battery', 'Inspection again in four weeks', 'Mounting height 2.3 m'],
    turns: [
      'The inspector was here, and the stage door needs a lit sign.',
      'With a battery of its own?',
      'Yes, for three hours. And he is back in four weeks.',
      'That is enough time. I have two models, I will send you both.',
    ],
    todos: ['Send two models of exit signs'],
  },
];

/**
 * Calls for the home GB, under the same rules. The number of turns may be odd: the worktop call
 * has five, so the other party speaks first and last and has three sentences, at 0, 2 and 4. The
 * curly apostrophe in doesn’t needs no escape within single quotes, whereas a straight one would
 * end the string. Weekdays in the texts are fixed and not tied to the date of the call that shows
 * them.
 */
const JOINERY: Conversation[] = [
  {
    headline: 'Sash windows for the rectory',
    topics: ['Estimate', 'Windows', 'Listed building'],
    summary:
      'Eight sash windows need replacing. The house is listed, so the old profile has to be copied and approved.',
    keyPoints: [
      'Eight windows, painted softwood',
      'Listed building consent is under way',
      'Survey next Tuesday',
    ],
    turns: [
      'Hello, we spoke last month about the windows at the rectory.',
      'I remember, the ones facing the churchyard.',
      'We have the money now, but the conservation officer wants the same profile.',
      'We can copy that. Shall we come and measure on Tuesday?',
      'Tuesday is fine, after ten please.',
      'Ten it is. We will bring a section of the last one we made.',
    ],
    smallTalk: {
      topic: 'Music',
      description: 'Sings in the choir, which performs at the cathedral in December.',
    },
    todos: ['Survey at the rectory, Tuesday at ten', 'Bring a section of the moulding'],
  },
  {
    headline: 'Kitchen worktop is 12 mm too long',
    topics: ['Complaint', 'Worktop'],
    summary: 'The oak worktop doesn’t fit between the walls. It can be cut on site this week.',
    keyPoints: ['12 mm too long on the left', 'Cut on site, no new top needed', 'Thursday afternoon'],
    turns: [
      'The worktop arrived, and it is lovely, but it does not go in.',
      'Oh no. How much is it?',
      'About twelve millimetres on the left.',
      'We will cut it at your place. Would Thursday afternoon suit you?',
      'Thursday after two, please.',
    ],
    todos: ['Cut the worktop on site on Thursday after two'],
  },
  {
    headline: 'Staircase delivery needs a permit',
    topics: ['Delivery', 'Parking'],
    summary: 'The lorry needs a parking permit in Clifton. The customer applies for it today.',
    keyPoints: ['Permit takes three days', 'Delivery stays on Friday', 'Two people to carry'],
    turns: [
      'Is Friday still on for the staircase?',
      'It is, but the lorry needs a permit in your street.',
      'I can apply for that today, they say three days.',
      'Perfect, then we leave everything as it is.',
    ],
  },
  {
    headline: 'Shelving for the old bakery',
    topics: ['Estimate', 'Shelving'],
    summary:
      'The new café in the old bakery wants shelves along the brick wall and a counter in the same ash.',
    keyPoints: ['Six metres of shelves', 'Counter with a lifting flap', 'Opening in eight weeks'],
    turns: [
      'We are opening a café in the old bakery and need shelves.',
      'Congratulations! Along the brick wall?',
      'Exactly, six metres, and a counter that matches.',
      'In ash, like the tables we made for next door?',
      'Yes, those are what made us call.',
    ],
    todos: ['Estimate for six metres of shelves and the counter'],
  },
];

/**
 * The keys are the values that homeOf gives for an account, and TARGETS in inboxEvents.ts has the
 * same two. A further home needs an entry in both, with at least one conversation here, since
 * describeTalk picks from the list and has its fields read at once.
 */
export const CONVERSATIONS = { DE: LIGHTING, GB: JOINERY };

/**
 * Shared by both homes, so a text has to suit the lighting as well as the joinery. About nine of
 * ten voicemails get one of these as their transcription; the rest get the status failed or
 * deleted and no text.
 */
export const VOICEMAILS = [
  'Hello, I wanted to ask whether my order has left yet. Please call me back, I am here until five.',
  'Good afternoon, we spoke last week about the samples. They have not arrived, could you check?',
  'Hi, it is me again. No rush, but I need the drawing before the weekend. Thank you, bye.',
  'I would like to make an appointment for next week, ideally on Tuesday morning.',
];
