import { createHmac } from 'node:crypto';
import type { ServiceContext } from '../../backEnd';
import { SIP_DOMAIN, toSipUser } from '../sip/SipConnection';

/** What the app needs to register as a phone. */
export interface SipCredentials {
  id: string;
  username: string;
  password: string;
  sipServer: string;
  sipServerWebsocketUrl: string;
}

/** The SIP logins of the web users. They outlive a restart of the service, as the app keeps its copy. */
export class CredentialBook {
  #changes = new Map<string, number>();
  readonly #context: ServiceContext;
  readonly #secret: string;

  constructor(context: ServiceContext, secret: string) {
    this.#context = context;
    this.#secret = secret;
  }

  credentialsFor(webUserId: string): SipCredentials {
    return {
      id: `extension-${webUserId}`,
      username: toSipUser(webUserId),
      password: this.#passwordOf(webUserId),
      sipServer: SIP_DOMAIN,
      sipServerWebsocketUrl: `${this.#context.url.replace(/^http/, 'ws')}/sip`,
    };
  }

  passwordOfUser(user: string): string | undefined {
    const isKnown = this.#context.people.some((person) => person.webUserId === user);
    return isKnown ? this.#passwordOf(user) : undefined;
  }

  changePassword(webUserId: string): void {
    this.#changes.set(webUserId, (this.#changes.get(webUserId) ?? 0) + 1);
  }

  #passwordOf(webUserId: string): string {
    const text = `${webUserId} ${this.#changes.get(webUserId) ?? 0}`;
    return createHmac('sha256', this.#secret).update(text).digest('hex').slice(0, 24);
  }
}
