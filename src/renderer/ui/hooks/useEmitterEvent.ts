import type EventEmitter from 'eventemitter3';
import { useEffect, useEffectEvent } from 'react';

/** Follows one event of an emitter for as long as the component lives, always with the latest listener. */
export function useEmitterEvent<
  Events extends EventEmitter.ValidEventTypes,
  Name extends EventEmitter.EventNames<Events>,
>(
  emitter: EventEmitter<Events>,
  name: Name,
  listener: (...args: EventEmitter.EventArgs<Events, Name>) => void,
): void {
  const onEvent = useEffectEvent(listener);
  useEffect(() => {
    const follow = (...args: EventEmitter.EventArgs<Events, Name>) => onEvent(...args);
    emitter.on(name, follow as EventEmitter.EventListener<Events, Name>);
    return () => void emitter.off(name, follow as EventEmitter.EventListener<Events, Name>);
  }, [emitter, name]);
}
