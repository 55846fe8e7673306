/**
 * Holds the name stock of the demo for Germany and Britain and derives companies, portrait paths
 * and a test for women's names from it. Lists of single words are written as one text that this
 * helper cuts at blanks and line breaks; trimming first keeps empty entries from both ends.
 * createCompanies builds on the order of the surnames, while isWoman looks into a set gathered
 * once on load.
 */
const words = (text: string) => text.trim().split(/\s+/);

/** Given names by what the drawn portraits look like. */
export const WOMEN = {
  DE: words(`
    Anna Anneliese Annette Annika Antonia Beate Birte Carolin Charlotte Clara Dagmar Doreen Elif Emma
    Franziska Frauke Gesa Greta Hannah Heike Imke Ines Irina Johanna Jule Julia Karin Katharina Lea Leonie
    Lotte Maren Marie Marlene Mila Nadine Nele Olga Petra Ronja Sabine Silke Sophie Svenja Tanja Theresa
    Ulrike Vera Wiebke Yasmin Zeynep
  `),
  GB: words(`
    Abigail Aisha Amelia Ann Annabel Anne Beth Bridget Caitlin Carys Chloe Daisy Diana Eleanor Erin Fiona
    Florence Freya Gemma Harriet Heather Imogen Isla Jessica Joanna Katie Laura Lucy Maisie Martha Megan
    Naomi Niamh Olivia Phoebe Poppy Priya Rosie Ruth Sarah Sian Tessa Una Victoria Wendy Yvonne Zara
  `),
};
/**
 * No name here is also in WOMEN, so isWoman gives a clear answer for a name drawn from either
 * list. Keep it so when adding names.
 */
export const MEN = {
  DE: words(`
    Anton Arne Bastian Benedikt Björn Cem Christoph David Dennis Emil Erik Felix Florian Georg Gunnar
    Hannes Holger Ilyas Ingo Jan Jonas Jörg Kai Konstantin Lars Lennart Malte Marek Matthias Moritz Niklas
    Nils Ole Oskar Philipp Quirin Rainer Ruben Sören Stefan Thorsten Tobias Uwe Valentin Volker Wolfgang
    Xaver Yannick
  `),
  GB: words(`
    Aaron Adam Alistair Barry Ben Connor Craig Declan Dominic Edward Ewan Finlay Freddie Gareth George
    Hamish Harry Imran Isaac Jack Jamie Kieran Kofi Lewis Liam Marcus Martin Max Nathan Neil Oliver Owen
    Patrick Peter Rhys Rohan Simon Stuart Theo Thomas Vikram Warren William Yusuf
  `),
};
/**
 * The position counts: createCompanies picks trades by index, so a surname added in the middle
 * gives the later ones other trades. A double name needs a hyphen, as in Meyer-Lund, since a blank
 * would make two entries of it.
 */
export const LAST_NAMES = {
  DE: words(`
    Ahrens Albers Altmann Arslan Bachmann Baumgart Becker Behrens Bergmann Blume Böhm Brinkmann Busch
    Carstens Christiansen Claußen Conrad Dahlke Demirel Dietrich Dreyer Ebert Eggers Engel Esser Feldkamp
    Fischer Franke Friedrichs Fuchs Gerlach Graf Großmann Günther Haase Hartmann Hinrichs Hoffmann Holm
    Huber Iversen Jacobi Jansen Jung Jürgens Kaiser Keller Kowalski Köhler Kramer Krüger Kuhn Lange
    Lehmann Lindner Lorenz Lüders Marquardt Martens Maurer Meyer-Lund Möller Nagel Neumann Nguyen Nissen
    Oertel Ostermann Otto Paulsen Petersen Pfeiffer Pohl Quandt Rasmussen Reuter Richter Ritter Rossi
    Sander Sauer Schäfer Schilling Scholz Schröder Schwarz Seidel Steffens Stein Thiele Tiedemann Timm
    Ulrich Urban Vogel Voigt Voss Wagner Weiß Wendt Wieland Winkler Wolter Yılmaz Zander Ziegler Zimmer
  `),
  GB: words(`
    Abbott Ahmed Ainsworth Atkinson Baker Barnes Bennett Bishop Booth Bradley Burton Carr Chapman Chen
    Clarke Cooper Davies Dawson Dixon Doyle Edwards Elliott Ellis Evans Farrell Fletcher Foster Fraser
    Gardner Gibson Goodwin Graham Hale Harding Hewitt Holloway Hopkins Ingram Irving Jackson James Jenkins
    Kaur Kelly Khan Knight Lambert Lawson Lloyd Lowe MacLeod Marsh Mason Mitchell Morgan Murray Nash
    Newton Norris O'Connor Osborne Owens Palmer Parry Patel Pearce Powell Quinn Reid Reynolds Rhodes Rowe
    Russell Sharma Shaw Sinclair Spencer Stevens Sutton Tate Thornton Tucker Turner Underwood Vaughan
    Wallace Walsh Webb Whitlock Wood Wright Yates Young
  `),
};
/**
 * Twelve for each country. With this length the two formulas in createCompanies can't meet on one
 * trade; with eleven they would at index 2, where both give 2, and the company would appear twice.
 */
const TRADES = {
  DE: [
    'Architekten',
    'Innenausbau',
    'Elektrotechnik',
    'Immobilien',
    'Gastronomie',
    'Ladenbau',
    'Planungsbüro',
    'Bauleitung',
    'Wohnkultur',
    'Veranstaltungstechnik',
    'Hausverwaltung',
    'Küchenstudio',
  ],
  GB: [
    'Architects',
    'Interiors',
    'Builders',
    'Property',
    'Kitchens',
    'Estates',
    'Design Studio',
    'Homes',
    'Construction',
    'Restorations',
    'Furniture',
    'Lettings',
  ],
};
const PLACES = {
  DE: [
    'Hotel Alsterblick',
    'Stadtbibliothek Lüneburg',
    'Praxis am Hafen',
    'Café Windrose',
    'Museum am Deich',
    'Kita Sonnenkamp',
    'Theater im Speicher',
    'Bäckerei Lindemann',
  ],
  GB: [
    'The Harbour Inn',
    'Clifton Library',
    'Old Mill Bakery',
    'Riverside Surgery',
    'St Anne’s School',
    'The Corn Exchange',
    'Avon Boat Club',
    'Quayside Café',
  ],
};

/**
 * The places come first, then two companies for each surname, in the order of the lists.
 */
export const createCompanies = (country: 'DE' | 'GB'): string[] => [
  ...PLACES[country],
  ...LAST_NAMES[country].flatMap((name, index) => {
    // For Albers at index 1 the trades are 1 and (5 + 3) % 12 = 8: Albers Innenausbau and Albers
    // Wohnkultur.
    const trades = TRADES[country];
    return [`${name} ${trades[index % trades.length]}`, `${name} ${trades[(index * 5 + 3) % trades.length]}`];
  }),
];

/**
 * The six extra names belong to colleagues of the demo who aren't in the lists. A name missing
 * here counts as not a woman's, and capitals and accents must match.
 */
const ALL_WOMEN = new Set([...WOMEN.DE, ...WOMEN.GB, 'Lena', 'Derya', 'Paula', 'Ida', 'Emily', 'Grace']);
export const isWoman = (firstName: string) => ALL_WOMEN.has(firstName);

/** Without accents, blanks and capitals, for addresses. */
export const toPlainName = (name: string): string =>
  name
    .toLowerCase()
    .replaceAll('ß', 'ss')
    .replaceAll('ı', 'i')
    .normalize('NFD')
    .replace(/[^a-z0-9 -]/g, '')
    .replaceAll(' ', '-');

/**
 * The blank between the names becomes a hyphen: Jörg and Weiß lead to jorg-weiss.svg. A portrait
 * has to be stored under the name that toPlainName gives.
 */
export const toPortraitUrl = (firstName: string, lastName: string): string =>
  `/content/portraits/${toPlainName(`${firstName} ${lastName}`)}.svg`;
