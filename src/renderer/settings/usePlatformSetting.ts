import { useEffect, useState } from 'react';
import { appLogger } from '@/renderer/core/logging';

type Setting<Value> = {
  supported: () => boolean;
  getSetting: () => Promise<Value> | undefined;
  setSetting: (value: Value) => unknown;
};

/** A setting that the desktop shell or the browser keeps: read once, and shown as changed without waiting. */
export function usePlatformSetting<Value>(setting: Setting<Value>, fallback: Value, name: string) {
  const [value, show] = useState<Value>();

  useEffect(() => {
    if (!setting.supported()) return;
    setting.getSetting()?.then(
      // What the user chose meanwhile is newer.
      (stored) => show((chosen) => chosen ?? stored),
      (error) => appLogger.error(`Error getting ${name}`, error),
    );
  }, [setting, name]);

  async function change(chosen: Value) {
    show(chosen);
    try {
      await setting.setSetting(chosen);
    } catch (error) {
      appLogger.error(`Error changing ${name}`, error);
      show(value);
    }
  }

  return { value: value ?? fallback, change, show };
}
