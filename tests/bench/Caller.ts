import { setTimeout as wait } from 'node:timers/promises';
import { SipWatch } from './SipWatch';
import type { UnwatchedApp } from './startUnwatchedApp';

const INCOMING = { to: 'w101', from: '+4940555123', ownNumber: '+494066969100', channelId: 'beratung' };
const NUMBER = { typed: '(0221) 471 01 23', option: '4710123' };
const INPUT = '[data-omnibar] input[role=combobox]';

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
  readonly #app: UnwatchedApp;
  readonly #sip: SipWatch;

  constructor(app: UnwatchedApp, sip: SipWatch) {
    this.#app = app;
    this.#sip = sip;
  }

  static async create(app: UnwatchedApp): Promise<Caller> {
    await app.page.addInitScript(watchPresses);
    return new Caller(app, new SipWatch(app.service));
  }

  async start(): Promise<void> {
    const registration = this.#sip.registration();
    await this.#app.page.goto('about:blank');
    await this.#app.page.goto(this.#app.service.url);
    await registration;
    await wait(1000);
  }

  /** From Enter in the omnibar to the INVITE. */
  async dial(): Promise<number> {
    const { page } = this.#app;
    await page.click('#titlebar search button');
    await page.find(INPUT);
    await page.evaluate(
      ([input, number]) => {
        document.querySelector<HTMLElement>(input)!.focus();
        document.execCommand('insertText', false, number);
      },
      [INPUT, NUMBER.typed] as const,
    );
    await page.find('[data-omnibar] [role=option]:not([aria-disabled])', NUMBER.option);
    const invite = this.#sip.invite();
    await page.press('Enter');
    return this.#sincePress(await invite);
  }

  /** From the button to the 200 OK. */
  async accept(): Promise<number> {
    const { page, service } = this.#app;
    await service.zelPbx.ring(INCOMING);
    await page.find('button', 'Accept');
    // Nobody is quicker.
    await wait(500);
    const acceptance = this.#sip.acceptance();
    await page.click('button', 'Accept');
    return this.#sincePress(await acceptance);
  }

  /** Ends the call from the far side and waits until the card has gone. */
  async endCall(): Promise<void> {
    const { page, service } = this.#app;
    while (service.zelPbx.calls.size === 0) await wait(20);
    await wait(300);
    for (const call of service.zelPbx.calls) call.hangUp();
    while (await page.evaluate(() => !!document.querySelector('#content'))) await wait(20);
  }

  async #sincePress(time: number): Promise<number> {
    return time - (await this.#app.page.evaluate(() => window.pressedAt));
  }
}
