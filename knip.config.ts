import type { KnipConfig } from 'knip';

export default {
  // What the scripts, the tests and index.html lead to is found without being named here.
  entry: [
    'src/gallery/main.tsx',
    'src/renderer/pages/main.tsx',
    'src/renderer/assets/sounds/renderSounds.ts',
    'tests/bench/emptyPage/main.tsx',
  ],
  compilers: {
    css: (text: string) =>
      [...text.matchAll(/(?:@import|composes:.* from) ("[^"]+")/g)]
        .map(([, path]) => `import ${path};`)
        .join('\n'),
  },
  treatConfigHintsAsErrors: true,
} satisfies KnipConfig;
