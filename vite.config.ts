import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { iconSymbols } from './src/renderer/assets/icons/build/iconSymbols.ts';

export default defineConfig({
  plugins: [iconSymbols(), react()],
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      re2js: fileURLToPath(new URL('./src/renderer/core/cloud/re2js.ts', import.meta.url)),
    },
  },
  worker: { format: 'es' },
  build: { target: 'es2023', chunkSizeWarningLimit: 1000 },
});
