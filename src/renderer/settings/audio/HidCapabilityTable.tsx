/*
 * Shows one headset's HID usages as a table of what is supported. Input and output usages are
 * merged and then split: supported ones and expected ones that the device lacks are always
 * visible, while those the device reports but the app does not support wait behind a button. Each
 * row's text comes from a small map of descriptions, with the technical name as fallback.
 */
import { useState } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { getSupportedUsages, type SupportedHidUsage } from '@/renderer/telephony/headset/headsetReports';
import {
  describeHidUsage,
  expectedHidUsages,
  type HidDirection,
} from '@/renderer/telephony/headset/hidUsages';
import { Button, ButtonSize } from '@/renderer/ui';
import styles from './HidCapabilityTable.module.css';

/** What the app can do with a headset's buttons and lights. Only test accounts see it. */
export function HidCapabilityTable({ device }: { device: HIDDevice }) {
  const [isUnusedShown, setIsUnusedShown] = useState(false);
  const { inputUsages, outputUsages } = getSupportedUsages(device);
  const usages = [...inputUsages, ...outputUsages];
  const supported = usages.filter((usage) => usage.supported);
  const unused = usages.filter((usage) => !usage.supported);
  // Expected usages that the device does not report at all, compared by `usageId` alone and shown
  // with a cross. One that is reported but unsupported is not repeated here, as it already belongs
  // to `unused`.
  const missing = expectedHidUsages
    .filter(({ usageId }) => !usages.some((usage) => usage.usageId === usageId))
    .map((usage) => ({ ...usage, name: describeHidUsage(usage.usageId), supported: false }));

  return (
    <div className={styles.container}>
      <table className={styles.table}>
        <caption>{device.productName}</caption>
        <thead>
          <tr>
            <th scope="col">Usage</th>
            <th scope="col">Supported</th>
          </tr>
        </thead>
        <UsageRows usages={[...supported, ...missing]} />
        {isUnusedShown && (
          <>
            <thead>
              <tr>
                <th scope="colgroup" colSpan={2}>
                  Unused usages
                </th>
              </tr>
            </thead>
            <UsageRows usages={unused} />
          </>
        )}
      </table>
      <Button
        buttonSize={ButtonSize.SMALL}
        aria-expanded={isUnusedShown}
        onClick={() => setIsUnusedShown(!isUnusedShown)}
      >
        {isUnusedShown ? 'Hide unused HID Features' : 'Show unused HID Features'}
      </Button>
    </div>
  );
}

/**
 * The key joins page and id, so the same id may occur on two pages within one table body.
 */
function UsageRows({ usages }: { usages: SupportedHidUsage[] }) {
  return (
    <tbody>
      {usages.map(({ page, name, usageId, supported }) => (
        <tr key={`${page}-${usageId}`}>
          <td>{hidUsageDescription(page, name)}</td>
          <td aria-label={supported ? 'Yes' : 'No'}>
            {supported ? (
              <Icons.Check className={styles.supported} />
            ) : (
              <Icons.Close className={styles.missing} />
            )}
          </td>
        </tr>
      ))}
    </tbody>
  );
}

/**
 * Keys must equal the page, a dot and the usage's name, exactly as `hidUsageDescription` joins
 * them.
 */
const descriptions: Record<string, string> = {
  'INPUT.TELEPHONY.HOOK_SWITCH':
    'Device allows to accept an incoming call.\nDevice allows to terminate an established call',
  'INPUT.TELEPHONY.DROP': 'Device allows to reject an incoming call',
  'OUTPUT.LED.OFF_HOOK': 'Device LED shows established call',
  'OUTPUT.LED.RING': 'Device LED shows incoming call',
  'OUTPUT.TELEPHONY.RINGER': 'Device plays ringing tone',
};

/**
 * A joined name of `OUTPUT.LED.RING` gives "Device LED shows incoming call"; a name without an
 * entry is shown as it is.
 */
function hidUsageDescription(page: HidDirection, name: string): string {
  const fullName = `${page}.${name}`;
  return descriptions[fullName] ?? fullName;
}
