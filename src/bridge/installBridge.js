/**
 * Runs in every document of the shell's windows before the document's own code. It travels as text, so it can use
 * nothing outside itself.
 * @param {import('./desktopBridge').BridgeSetup} setup
 */
export function installBridge({ sendName, receiveName, ownPages, members, hasDevTools }) {
  const wire = Reflect.get(window, sendName);
  Reflect.deleteProperty(window, sendName);
  if (window !== window.top) return;
  hideTheBrowser();
  // The shell checks the sender of each message again.
  if (!ownPages.includes(location.origin + location.pathname)) return;

  /** @type {Map<number, { resolve(value: unknown): void, reject(error: Error): void }>} */
  const requests = new Map();
  /** @type {Set<{ name: string, callback: Function }>} */
  const subscriptions = new Set();
  let lastId = 0;

  /** @type {(name: string, args: unknown[], id?: number) => void} */
  const call = (name, args, id) => wire(JSON.stringify({ type: 'call', name, args, id }));
  const tellSubscriptions = () =>
    wire(JSON.stringify({ type: 'subscriptions', names: [...subscriptions].map(({ name }) => name) }));

  /** @type {Record<string, (name: string, value: unknown) => (...args: never[]) => unknown>} */
  const createMember = {
    constant: (_name, value) => () => value,
    message:
      (name) =>
      (...args) =>
        call(name, args),
    request:
      (name) =>
      (...args) =>
        new Promise((resolve, reject) => {
          requests.set(++lastId, { resolve, reject });
          call(name, args, lastId);
        }),
    event: (name) => (callback) => {
      const subscription = { name, callback };
      subscriptions.add(subscription);
      tellSubscriptions();
      return () => {
        subscriptions.delete(subscription);
        tellSubscriptions();
      };
    },
  };

  /** @param {import('./desktopBridge').ShellMessage} message */
  function receive(message) {
    if (message.type === 'answer') {
      const request = requests.get(message.id);
      requests.delete(message.id);
      if (message.error === undefined) request?.resolve(message.value);
      else request?.reject(new Error(message.error));
      return;
    }
    for (const { name, callback } of [...subscriptions]) {
      // Each in a task of its own, so that one that throws doesn't stop the others.
      if (name === message.name) queueMicrotask(() => callback(...message.args));
    }
  }

  const entries = members.map(({ name, kind, value }) => [name, createMember[kind]?.(name, value)]);
  const bridge = Object.freeze({ platform: 'linux', ...Object.fromEntries(entries) });
  Object.defineProperty(window, receiveName, { value: receive });
  Object.defineProperty(window, 'desktopBridge', { value: bridge });

  // Links for a new window go to the shell first, so that no window flashes up.
  window.open = (address) => {
    if (address) call('openExternal', [new URL(address, location.href).href]);
    return null;
  };
  for (const type of /** @type {const} */ (['click', 'auxclick'])) document.addEventListener(type, openLink);
  window.addEventListener('keydown', (event) => {
    const { ctrlKey, altKey, shiftKey, key } = event;
    if (event.defaultPrevented || altKey) return;
    if (ctrlKey && !shiftKey && key === ',') call('runMenuCommand', ['settings']);
    // The browser's own reload wouldn't ask the user.
    const isReload = key === 'F5' || (ctrlKey && /^r$/i.test(key));
    if (!isReload || ![...subscriptions].some(({ name }) => name === 'onEndRequested')) return;
    event.preventDefault();
    call('runMenuCommand', ['reload']);
  });

  /** @param {MouseEvent} event */
  function openLink(event) {
    const link = event.target instanceof Element ? event.target.closest('a[href]') : null;
    if (!(link instanceof HTMLAnchorElement) || link.download || event.defaultPrevented) return;
    const isOwnPage = link.origin + link.pathname === location.origin + location.pathname;
    const wantsNewWindow = event.button !== 0 || event.ctrlKey || event.shiftKey || link.target === '_blank';
    if (event.button > 1 || (isOwnPage && !wantsNewWindow)) return;
    event.preventDefault();
    if (!isOwnPage) call('openExternal', [link.href]);
  }

  /** The browser's tabs, printing, saving and page menu have no place in the app. */
  function hideTheBrowser() {
    window.addEventListener('keydown', (event) => {
      const isControl = event.ctrlKey && !event.altKey;
      const isDevTools = event.key === 'F12' || (isControl && event.shiftKey && /^[cij]$/i.test(event.key));
      if (isDevTools ? !hasDevTools : isControl && /^[dhjnopstu]$/i.test(event.key)) event.preventDefault();
    });
    window.addEventListener('contextmenu', (event) => {
      const isField = event.target instanceof Element && event.target.matches(':read-write');
      if (!isField) event.preventDefault();
    });
  }
}
