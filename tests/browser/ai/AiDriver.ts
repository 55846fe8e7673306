import axe, { type AxeResults } from 'axe-core';
import { afterAll, beforeAll, expect } from 'vitest';
import { type RunningApp, startApp } from '../harness';

export const FAILURE = 'An error has occurred. Please try again.';
export const UNSAVED = 'Data could not be saved.';

/** One signed-in app for the tests of a `describe`. */
export class AiDriver {
  #app!: RunningApp;

  constructor(user: string) {
    beforeAll(async () => {
      this.#app = await startApp({ user });
      await this.page.locator('[data-avatarmenu]').waitFor();
    });
    afterAll(() => this.#app.close());
  }

  get page() {
    return this.#app.page;
  }
  get service() {
    return this.#app.service;
  }
  get settings() {
    return this.page.locator('#settings-dialog');
  }

  button = (name: string | RegExp) => this.page.getByRole('button', { name, exact: true }).last();
  field = (name: string | RegExp) => this.page.getByRole('textbox', { name });
  toggle = (name: string) => this.settings.getByRole('switch', { name });
  text = (text: string | RegExp) => this.page.getByText(text).first();
  stored = (path: string) => expect.poll(() => this.service.documents.get(path));
  go = (path: string) => this.page.goto(`${this.service.url}/#/main/${path}`);

  /** Each time in a new dialog, so that nothing is left of the page before. */
  async open(subPath: string) {
    await this.go('contacts');
    await this.settings.waitFor({ state: 'detached' });
    // Where a user comes from, and nothing within the settings may lead back to.
    await this.page.getByRole('button', { name: /account menu/ }).focus();
    await this.go(`contacts/dialogs/settings/${subPath}`);
    await this.settings.waitFor();
  }

  async confirm(label: string) {
    const dialog = this.page.getByRole('dialog', { name: 'Confirmation' });
    await dialog.getByRole('button', { name: label, exact: true }).click();
    await dialog.waitFor({ state: 'detached' });
  }

  /** Closes the snackbar, so that the next one with this text can be told from it. */
  async seeSnackbar(text: string) {
    const notice = this.page.locator('[role=alert], [role=status]').filter({ hasText: text });
    await notice.getByRole('button').dispatchEvent('click');
    await this.text(text).waitFor({ state: 'detached' });
  }

  async findAccessibilityFaults(selector: string) {
    await this.page.evaluate(axe.source);
    const { violations } = await this.page.evaluate<AxeResults>(`axe.run('${selector}')`);
    return violations.map(({ id, nodes }) => `${id}: ${nodes[0]?.html}`);
  }
}
