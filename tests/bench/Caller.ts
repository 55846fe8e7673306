import type { RunningApp } from '../browser/harness';
import { SipWatch } from './SipWatch';

const INCOMING = { to: 'w101', from: '+4940555123', ownNumber: '+494066969100', channelId: 'beratung' };
const NUMBER = { typed: '(0221) 471 01 23', option: 'Dial 0221 4710123' };

declare global {
  interface Window {
    /** When a key or button was last pressed. */
    pressedAt: number;
  }
}

function watchPresses() {
  const note = ({ timeStamp }: Event) => {
    window.pressedAt = performance.timeOrigin + timeStamp;
  };
  addEventListener('keydown', note, true);
  addEventListener('click', note, true);
}

/** Makes calls as a user does and tells how long the PBX waited for them. */
export class Caller {
  readonly #app: RunningApp;
  readonly #sip: SipWatch;

  constructor(app: RunningApp, sip: SipWatch) {
    this.#app = app;
    this.#sip = sip;
  }

  static async create(app: RunningApp): Promise<Caller> {
    await app.context.addInitScript(watchPresses);
    return new Caller(app, new SipWatch(app.service));
  }

  async start(): Promise<void> {
    const registration = this.#sip.registration();
    await this.#app.page.goto(this.#app.service.url);
    await this.#app.page.reload();
    await registration;
    await this.#app.page.waitForTimeout(1000);
  }

  /** From Enter in the omnibar to the INVITE. */
  async dial(): Promise<number> {
    const { page } = this.#app;
    await page.locator('#titlebar search button').click();
    await page.getByRole('combobox', { name: 'Search or start call' }).fill(NUMBER.typed);
    await page.getByRole('option', { name: NUMBER.option, disabled: false }).waitFor();
    const invite = this.#sip.invite();
    await page.keyboard.press('Enter');
    return this.#sincePress(await invite);
  }

  /** From the button to the 200 OK. */
  async accept(): Promise<number> {
    const { page, service } = this.#app;
    await service.zelPbx.ring(INCOMING);
    const button = page.getByRole('button', { name: 'Accept' });
    await button.waitFor();
    // Nobody is quicker.
    await page.waitForTimeout(500);
    const acceptance = this.#sip.acceptance();
    await button.click();
    return this.#sincePress(await acceptance);
  }

  /** Ends the call from the far side and waits until the card has gone. */
  async endCall(): Promise<void> {
    const { page, service } = this.#app;
    while (service.zelPbx.calls.size === 0) await page.waitForTimeout(20);
    await page.waitForTimeout(300);
    for (const call of service.zelPbx.calls) call.hangUp();
    await page.locator('#content').waitFor({ state: 'detached' });
  }

  async #sincePress(time: number): Promise<number> {
    return time - (await this.#app.page.evaluate(() => window.pressedAt));
  }
}
