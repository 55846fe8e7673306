/*
 * Lets the user pick a country from a fixed list, shown with flag, translated name and calling
 * code. The list also defines the Region type, and toAreaCodeRegion turns loose strings into it,
 * both for callers and for the select's own changes.
 */
import { getCountryCallingCode } from 'libphonenumber-js/max';
import { getInterfaceLanguage, k, t } from '@/i18n';
import { Select } from '@/renderer/ui';
import styles from './AreaCodeSelect.module.css';

// biome-ignore format: a table.
const areaCodeCountries = [
  'AT', 'BE', 'BG', 'CH', 'CY', 'CZ', 'DE', 'DK', 'EE', 'ES', 'FI', 'FR', 'GB', 'GR', 'HR', 'HU',
  'IE', 'IS', 'IT', 'LI', 'LT', 'LU', 'LV', 'MT', 'NL', 'NO', 'PL', 'PT', 'RO', 'SE', 'SI', 'SK',
] as const;
type Region = (typeof areaCodeCountries)[number];

/** From a capital letter to its regional indicator symbol; two of those make a flag. */
const REGIONAL_INDICATOR_OFFSET = 127_397;

/**
 * A region outside the table, or an empty one, becomes DE, so the result always has a name and a
 * calling code.
 */
export const toAreaCodeRegion = (region: string): Region =>
  areaCodeCountries.find((known) => known === region) ?? 'DE';

const nameOf = (region: Region) => t(k[`global_country_${region}_label`]);

function formatAreaCodeOption(region: Region): string {
  // For DE, the letters 68 and 69 become 127465 and 127466, which fonts with flags draw as one
  // German flag.
  const flag = String.fromCodePoint(
    ...[...region].map((letter) => letter.charCodeAt(0) + REGIONAL_INDICATOR_OFFSET),
  );
  return `${flag} ${nameOf(region)} (+${getCountryCallingCode(region)})`;
}

type AreaCodeSelectProps = { value: Region; onChange: (region: Region) => void; crmName: string };

/** The country of a CRM's numbers that have no country code. */
export function AreaCodeSelect({ value, onChange, crmName }: AreaCodeSelectProps) {
  // toSorted returns a new array and leaves the shared table as it is. The order follows the
  // translated names, so it differs between interface languages.
  const regions = areaCodeCountries.toSorted((a, b) =>
    nameOf(a).localeCompare(nameOf(b), getInterfaceLanguage()),
  );
  return (
    <div>
      <Select value={value} onChange={(region) => onChange(toAreaCodeRegion(region))}>
        <Select.Trigger label={t(k.integrations_phoneRegion_label)}>
          {formatAreaCodeOption(value)}
        </Select.Trigger>
        <Select.List>
          {regions.map((region) => (
            <Select.List.Item key={region} value={region}>
              {formatAreaCodeOption(region)}
            </Select.List.Item>
          ))}
        </Select.List>
      </Select>
      <p className={styles.hint}>{t(k.integrations_phoneRegion_hint, crmName)}</p>
    </div>
  );
}
