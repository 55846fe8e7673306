import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite';

/**
 * Lists in `index.html` the files that the page doesn't begin with, each as the link by which a page keeps it: a module
 * stays in the page's module map, a style sheet in the document, and all else at least in the browser's cache.
 */
export function laterFiles(): Plugin {
  return {
    name: 'later-files',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {}, path }) {
        if (path !== '/index.html') return;
        const links = listFiles(bundle).flatMap((name): HtmlTagDescriptor[] => {
          const href = `/${name}`;
          if (!href.startsWith('/assets/') || html.includes(href)) return [];
          const isModule = bundle[name]?.type === 'chunk';
          const rel = isModule ? 'modulepreload' : href.endsWith('.css') ? 'stylesheet' : 'prefetch';
          return [{ tag: 'link', attrs: { rel, crossorigin: true, href } }];
        });
        return [{ tag: 'template', attrs: { id: 'later-files' }, children: links, injectTo: 'body' }];
      },
    },
  };
}

/** In the order of loading: a view's style sheet overrides those of the modules that the view imports. */
function listFiles(bundle: Rolldown.OutputBundle): string[] {
  const visited = new Set<string>();
  const names = new Set<string>();
  const add = (name: string) => {
    if (visited.has(name)) return;
    visited.add(name);
    const file = bundle[name];
    if (file?.type === 'chunk') [...file.imports, ...(file.viteMetadata?.importedCss ?? [])].forEach(add);
    names.add(name);
  };
  const all = Object.keys(bundle);
  all.filter((name) => bundle[name]?.type === 'chunk').forEach(add);
  all.forEach(add);
  return [...names];
}
