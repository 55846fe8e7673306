import { expect, test } from 'vitest';
import type { IntegrationConfigValue } from '@/renderer/data';
import { buildIntegrationCredentials, type ConfigValues } from './integrationConnection';

test.each<[IntegrationConfigValue[], ConfigValues, object | string]>([
  [['key', 'username'], { username: 'u', key: 'k' }, { key: 'u:k', url: '' }],
  [['url', 'key'], { url: 'crm.example', key: 'k' }, { key: 'k', url: 'crm.example' }],
  [['url'], { url: 'https://crm.example' }, { key: '', url: 'https://crm.example' }],
  [['url', 'key'], { url: 'http://crm.example', key: 'k' }, 'Please enter a valid URL'],
  [['key', 'username'], { key: 'k' }, 'Missing Input'],
])('asked for %j and given %j', (configurationValues, values, outcome) => {
  const build = () => buildIntegrationCredentials({ configurationValues }, values);
  if (typeof outcome === 'string') expect(build).toThrow(outcome);
  else expect(build()).toEqual(outcome);
});
