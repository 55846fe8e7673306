/*
 * Browser tests edit question sets as Emily would and compare the page with the documents that the
 * service holds. One driver is shared, so `beforeEach` has to bring page and store back to no sets
 * at all before each test. The tests put sets straight into the store with `seed`, hold or refuse
 * single requests to make saving slow or faulty, and read the result through `outline`, which
 * polls because the page saves in its own time.
 */
import { beforeEach, expect, test } from 'vitest';
import type { SmartAnswersSet } from '@/renderer/data';
import { EMILY } from '../harness';
import { AiDriver, FAILURE, UNSAVED } from './AiDriver';

const ai = new AiDriver(EMILY);
const CONFIG = 'SmartAnswersConfigs/emily-carter';
const OVERVIEW = 'ai-features/hasSmartAnswers';

/**
 * The id comes last in the spread, so the document's own id wins over a field of that name in its
 * data.
 */
const sets = () =>
  ai.service.documents.list(`${CONFIG}/sets`).map(({ id, data }) => ({ ...data, id }) as SmartAnswersSet);
/**
 * Returns the pending expectation, so a caller adds a matcher and awaits it. A set Orders with the
 * one question Mine reads ['Orders', 'Mine'].
 */
const outline = () =>
  expect.poll(() =>
    sets().map(({ title, questions }) => [title, ...questions.map(({ question }) => question)]),
  );
const question = () => ai.field(/^Question/).first();

/**
 * Writes under the fixed id `orders`, so a second call stands for a change from elsewhere to the
 * same set. `seed(3)` gives q0 to q2 with the texts Q0 to Q2.
 */
function seed(count: number, title = 'Orders') {
  const createdAt = new Date(0);
  const questions = Array.from({ length: count }, (_, index) => ({
    id: `q${index}`,
    question: `Q${index}`,
    createdAt,
  }));
  ai.service.documents.set(`${CONFIG}/sets/orders`, { title, questions, createdAt });
}

async function answer(option: string, button = 'Next') {
  await ai.page.getByRole('checkbox', { name: option }).click();
  await ai.button(button).click();
}

beforeEach(async () => {
  await ai.open(OVERVIEW);
  for (const { id } of sets()) ai.service.documents.delete(`${CONFIG}/sets/${id}`);
  // The page learns of the deletions by itself; a test that began earlier could still act on the
  // old list.
  await ai.button('Create your first set now').waitFor();
});

test('a first set that is saved slowly and left at once is stored once, whole, and for every channel', async () => {
  const { requests } = ai.service;
  await ai.button('Create your first set now').click();
  await ai.button('Create manually').click();
  // Held before the first letter, so that everything up to leaving the page happens while the
  // first write is unanswered.
  const release = requests.hold(`WRITE ${CONFIG}/sets`);
  await question().fill('Which wood?');
  // An absolute count: it presumes that no write of a set has been received before this test.
  await expect.poll(() => requests.received(`WRITE ${CONFIG}/sets`)).toHaveLength(1);
  await ai.toggle('Automatically copy').click();
  await question().press('Shift+Enter');
  await ai.page.keyboard.type('Size');
  await question().fill('How large?');
  // This third question stays empty, and the outline below has only the two that were filled in.
  await ai.button('Add').click();
  await ai.go('contacts');
  release();

  await outline().toEqual([['Question set #1', 'How large?', 'Which wood?']]);
  const [set] = sets();
  expect([set?.autoCopyToNote, set?.questions[0]?.title]).toEqual([true, 'Size']);
  await ai.stored(`${CONFIG}/channels/office`).toEqual({ inboundSetId: set?.id, outboundSetId: set?.id });
});

test('refused text outlasts a snapshot, and is saved with the next try', async () => {
  seed(1);
  await ai.page.getByRole('link', { name: 'Orders 1 question' }).click();
  const allow = ai.service.requests.refuse(`WRITE ${CONFIG}/sets`);
  await question().fill('Mine');
  await ai.text(UNSAVED).waitFor();
  // The snapshot brings Q0 and another title while Mine is still unsaved. The next try writes the
  // local title too, so the set is called Orders again.
  seed(1, 'From elsewhere');
  allow();
  await ai.button('Try again').click();
  await outline().toEqual([['Orders', 'Mine']]);
  // With nothing left unsaved the editor follows the store again.
  seed(1, 'Renamed');
  await expect.poll(() => ai.field('Set name').inputValue()).toBe('Renamed');
});

test('the plan allows one set of ten questions; a refused assignment is taken back, a deleted set unassigned', async () => {
  seed(10);
  // The wait for the new page starts together with the click, or a page that opens fast could be
  // missed.
  const [booking] = await Promise.all([
    ai.page.context().waitForEvent('page'),
    ai.button('Add another set').click(),
  ]);
  await booking.close();
  await ai.text('More than one question set requires').waitFor();

  const select = ai.settings
    .getByRole('group', { name: 'Office' })
    .getByRole('combobox', { name: 'Inbound' });
  async function assign() {
    await select.click();
    await ai.page.getByRole('option', { name: 'Orders' }).click();
  }
  const allow = ai.service.requests.refuse(`WRITE ${CONFIG}/channels`);
  await assign();
  await ai.seeSnackbar('Something went wrong');
  await expect.poll(() => select.textContent()).toBe('No set selected');
  allow();
  await assign();
  await ai.stored(`${CONFIG}/channels/office`).toMatchObject({ inboundSetId: 'orders' });
  expect(await ai.findAccessibilityFaults('#settings-dialog')).toEqual([]);

  await ai.page.getByRole('link', { name: 'Orders' }).click();
  await ai.field('Set name').click();
  await ai.button('Add').click();
  await ai.text('Maximum amount of questions reached.').click();
  // Typed by real keys and not with `fill`, which would reach the field wherever the focus is. If
  // the message gave the focus back to the set name, Mine would land there.
  await question().click();
  await ai.page.keyboard.press('Control+A');
  await ai.page.keyboard.type('Mine');
  expect([await ai.field('Set name').inputValue(), await question().inputValue()]).toEqual([
    'Orders',
    'Mine',
  ]);
  await ai.seeSnackbar('Maximum amount of questions reached.');
  await expect.poll(() => ai.field('Short Title').count()).toBe(10);

  async function deleteSet() {
    await ai.settings.locator('[aria-haspopup=menu]').first().click();
    await ai.page.getByRole('menuitem', { name: 'Delete' }).click();
    await ai.confirm('Delete');
  }
  const allowDeleting = ai.service.requests.refuse(`WRITE ${CONFIG}/sets`);
  await deleteSet();
  await ai.seeSnackbar(FAILURE);
  allowDeleting();
  await deleteSet();
  await ai.button('Create your first set now').waitFor();
  // The repeated assignment above had set this field, so the deletion of the set has to remove it
  // too.
  expect(ai.service.documents.get(`${CONFIG}/channels/office`)).not.toHaveProperty('inboundSetId');
});

test('the keyboard goes on at the next question when one is deleted, and answers whether the set shall go', async () => {
  const { page } = ai;
  const focused = page.locator(':focus');
  // Index 0 is the menu of the set, index n that of the nth question. With three questions
  // `chooseDelete(2)` removes Q1, and index 2 then belongs to Q2.
  const menu = (index: number) => ai.settings.locator('[aria-haspopup=menu]').nth(index);
  // Matches only while the entry has the focus, so a key press on it also proves where the
  // keyboard is.
  const entry = page.getByRole('menuitem', { name: 'Delete' }).and(focused);
  async function chooseDelete(index: number) {
    await menu(index).press('ArrowDown');
    await entry.press('Enter');
  }
  seed(3);
  await page.getByRole('link', { name: 'Orders 3 questions' }).press('Enter');
  await chooseDelete(2);
  await expect.poll(() => ai.field(/^Question/).count()).toBe(2);
  await menu(2).and(focused).press('Shift+Tab');
  expect(await focused.inputValue()).toBe('Q2');

  await menu(0).press('ArrowDown');
  await entry.press('Escape');
  await menu(0).and(focused).waitFor();
  await chooseDelete(0);
  await page
    .getByRole('dialog', { name: 'Confirmation' })
    .getByRole('button', { name: 'Delete' })
    .and(focused)
    // A second Enter at once would count as a slip.
    .press('Space');
  await ai.button('Create your first set now').waitFor();
});

test('the interview can be corrected, and ends in the editor with its set', async () => {
  await ai.button('Create your first set now').click();
  await ai.field('Tell us more').fill('???');
  await ai.button('Next').click();
  await ai.text('Answers could not be processed').waitFor();
  await answer('Sales');
  await answer('A quote');
  await ai.page.getByRole('checkbox', { name: 'Budget' }).waitFor();
  await ai.button('Back').click();
  // The answer is still ticked, so Next alone goes on; `answer` would click the box again and
  // clear it.
  await expect.poll(() => ai.page.getByRole('checkbox', { name: 'A quote' }).isChecked()).toBe(true);
  await ai.button('Next').click();
  await answer('Budget');
  await answer('Deadline', 'Generate questions');
  await ai.seeSnackbar('Question set successfully created.');
  await expect.poll(() => ai.field('Set name').inputValue()).toBe('Sales');
  expect(sets().map(({ questions }) => questions.map(({ title }) => title))).toEqual([
    ['Concern', 'A quote', 'Budget', 'Deadline'],
  ]);
});

test.each(['POST /api/v3/smartAnswers/sets', `WRITE ${CONFIG}/sets`])(
  'an interview that is closed during %s leaves nothing',
  async (request) => {
    const { requests } = ai.service;
    // Earlier tests have sent such requests too, so only the increase counts.
    const before = requests.received(request).length;
    const release = requests.hold(request);
    await ai.button('Create your first set now').click();
    for (const option of ['Sales', 'A quote', 'Budget']) await answer(option);
    await answer('Deadline', 'Generate questions');
    // Escape comes only after the request has arrived, and the reply only after the interview is
    // gone.
    await expect.poll(() => requests.received(request)).toHaveLength(before + 1);
    await ai.page.keyboard.press('Escape');
    await ai.field('Tell us more').waitFor({ state: 'detached' });
    release();

    await ai.field('Set name').and(ai.page.locator(':focus')).waitFor();
    await question().fill('By hand');
    // While the draft is open its title is stored empty; leaving gives it the default name.
    await outline().toEqual([['', 'By hand']]);
    expect(ai.page.url()).toContain('detail/draft');
    // The clean-up on leaving would else count among the requests of the next test.
    await ai.go('contacts');
    await outline().toEqual([['Question set #1', 'By hand']]);
  },
);

test('sets that could not be loaded do not look like none', async () => {
  seed(1);
  const allow = ai.service.requests.refuse(`READ ${CONFIG}/sets`);
  await ai.page.reload();
  await ai.button('Try again').waitFor();
  expect(await ai.text('Create your first set now').count()).toBe(0);
  allow();
  await ai.page.getByRole('link', { name: 'Orders' }).press('Enter');
  await ai.field('Set name').waitFor();
  await expect.poll(() => ai.page.evaluate('document.activeElement.textContent')).toBe('Back');
  seed(1, 'Renamed');
  await expect.poll(() => ai.field('Set name').inputValue()).toBe('Renamed');
});
