/** The library works on the oldest Node.js that the project allows, yet warns about it on every start. */
export async function loadProvider() {
  const { warn } = console;
  console.warn = () => {};
  try {
    return (await import('oidc-provider')).default;
  } finally {
    console.warn = warn;
  }
}
