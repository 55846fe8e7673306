import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import appManifest from './package.json' with { type: 'json' };
import { packedTranslations } from './src/i18n/build/packedTranslations.ts';
import { iconSymbols } from './src/renderer/assets/icons/build/iconSymbols.ts';
import { laterFiles } from './src/renderer/core/build/laterFiles.ts';
import { parseBuildSettings } from './src/renderer/data/buildSettings.ts';

/** Otherwise only the users of a build would hear what its settings lack. */
const checkSettings = (): Plugin => ({
  name: 'check-settings',
  apply: 'build',
  configResolved: ({ env }) => void parseBuildSettings(env),
});

const LICENSES = 'licenses.txt';

/** Vite lists the packages of scripts only. */
const addAssetLicenses = (): Plugin => ({
  name: 'add-asset-licenses',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      const list = bundle[LICENSES];
      if (list?.type !== 'asset') return;
      const font = '@fontsource-variable/hanken-grotesk';
      list.source += `\n## @fluentui/svg-icons (MIT)\n\n## ${font} (OFL-1.1)\n\n`;
      list.source += readFileSync(new URL(`./node_modules/${font}/LICENSE`, import.meta.url), 'utf8');
    },
  },
});

export default defineConfig({
  // With `.env.demo`; only `npm run build` takes the settings of a deployment.
  mode: 'demo',
  define: {
    'import.meta.env.VITE_APP_VERSION': JSON.stringify(process.env.VITE_APP_VERSION ?? appManifest.version),
  },
  plugins: [checkSettings(), addAssetLicenses(), iconSymbols(), packedTranslations(), react(), laterFiles()],
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      re2js: fileURLToPath(new URL('./src/renderer/core/cloud/re2js.ts', import.meta.url)),
    },
  },
  worker: {
    format: 'es',
    plugins: () => [packedTranslations()],
    // As in the page's own script: licence texts made up a third of a worker's.
    rolldownOptions: { output: { legalComments: 'none' } },
  },
  build: { target: 'es2023', chunkSizeWarningLimit: 1000, license: { fileName: LICENSES } },
});
