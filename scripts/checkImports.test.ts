/*
 * Hands one-line sources to checkImports as strings, so no file has to exist at the paths given.
 * Each row of the table holds an import that breaks a rule, with a pattern for the message it must
 * get. The last test holds imports that must get no message at all.
 */
import { expect, test } from 'vitest';
import { checkImports } from './checkImports.mjs';

const AGAINST_THE_ROW = /imports only those before it/;
const ENGINE = /the call engine imports neither/;

// Paths are compared once resolved: in the detour, '@/renderer/core/../inbox/a' becomes
// src/renderer/inbox/a, so ui is caught importing inbox although the text begins with a folder it
// may use.
test.each([
  ['by alias', 'renderer/core/a.ts', "import { a } from '@/renderer/store';", AGAINST_THE_ROW],
  ['by relative path', 'renderer/ui/x/a.ts', "import { a } from '../../inbox/a';", AGAINST_THE_ROW],
  ['by a detour', 'renderer/ui/a.ts', "import '@/renderer/core/../inbox/a';", AGAINST_THE_ROW],
  ['of a type', 'renderer/store/a.ts', "import type { A } from '@/renderer/ui';", AGAINST_THE_ROW],
  ['lazily', 'renderer/contacts/a.ts', "await import('../calling/a');", AGAINST_THE_ROW],
  ['in a test', 'renderer/inbox/a.test.ts', "export * from '@/renderer/app/App';", AGAINST_THE_ROW],
  ['of a style', 'renderer/ui/a.module.css', 'composes: a from "../inbox/a.module.css";', AGAINST_THE_ROW],
  ['of a picture', 'renderer/ui/a.module.css', 'background: url(../inbox/a.svg);', AGAINST_THE_ROW],
  ['of the service', 'renderer/app/a.ts', "import { a } from '@/service';", AGAINST_THE_ROW],
  ['in the service', 'service/a.ts', "import { a } from '../renderer/core/a';", AGAINST_THE_ROW],
  ['in the shell', 'main/a.ts', "import { a } from '@/renderer/data';", AGAINST_THE_ROW],
  ['of React in the engine', 'renderer/telephony/a.ts', "import { use } from 'react';", ENGINE],
  ['of a React package', 'renderer/telephony/a.ts', "import '@tanstack/react-query';", ENGINE],
  ['of hooks in the engine', 'renderer/telephony/sip/a.ts', "import { a } from '../react';", ENGINE],
  ['from inside the store', 'renderer/ui/a.ts', "import '@/renderer/store/hooks';", /store is imported as/],
  ['of its own folder by alias', 'renderer/ui/a.ts', "import '@/renderer/ui/b';", /by a relative path/],
  ['in an unknown folder', 'renderer/utils/a.ts', "import '@/renderer/data';", /no place in the row/],
])('a wrong import %s is told with its rule', (_name, file, source, rule) => {
  // The list has exactly one element, so a second message for the same source fails the row too.
  expect(checkImports(`src/${file}`, source)).toEqual([expect.stringMatching(rule)]);
});

test('imports along the row pass', () => {
  // From this file '../contracts' leads to src/renderer/telephony/contracts, within the same
  // folder. React and ui pass only because the file lies under telephony/react.
  const source = "import 'react'; import '@/renderer/ui'; import '../contracts'; import '@/i18n';";
  expect(checkImports('src/renderer/telephony/react/a.ts', source)).toEqual([]);
});
