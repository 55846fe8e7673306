import type { Person } from '../../backEnd';
import type { AudioEnd } from '../audio/frames';
import { MediaPeer } from '../audio/MediaPeer';

/** The audio connections of the apps: one for each of a person's devices, whatever calls it serves. */
export class Desktops {
  #peers = new Map<string, MediaPeer>();

  /** Gives the offer of a new connection, which takes the place of an older one; nothing when a newer came first. */
  async connect(person: Person, deviceId: string, onLost: () => void): Promise<string | undefined> {
    const key = keyOf(person, deviceId);
    const previous = this.#peers.get(key);
    const peer = new MediaPeer();
    peer.onLost = onLost;
    // Before anything is awaited: a peer that isn't listed here would never be closed.
    this.#peers.set(key, peer);
    await previous?.close();
    const isCurrent = () => this.#peers.get(key) === peer;
    let offer: string | undefined;
    try {
      if (isCurrent()) offer = await peer.offer();
    } catch (error) {
      if (isCurrent()) throw error;
    }
    return isCurrent() ? offer : undefined;
  }

  async accept(person: Person, deviceId: string, answer: string): Promise<boolean> {
    const peer = this.#peers.get(keyOf(person, deviceId));
    await peer?.acceptAnswer(answer);
    return !!peer;
  }

  async disconnect(person: Person, deviceId: string): Promise<void> {
    const peer = this.#peers.get(keyOf(person, deviceId));
    this.#peers.delete(keyOf(person, deviceId));
    await peer?.close();
  }

  has(person: Person, deviceId: string): boolean {
    return this.#peers.has(keyOf(person, deviceId));
  }

  /** The audio of a device, whose connection may still come or be made anew. */
  audioOf(person: Person, getDeviceId: () => string): AudioEnd {
    const peer = () => this.#peers.get(keyOf(person, getDeviceId()));
    return { read: () => peer()?.read(), write: (frame) => peer()?.write(frame) };
  }

  get size(): number {
    return this.#peers.size;
  }

  async close(): Promise<void> {
    await Promise.all([...this.#peers.values()].map((peer) => peer.close()));
    this.#peers.clear();
  }
}

const keyOf = ({ uid }: Person, deviceId: string) => `${uid} ${deviceId}`;
