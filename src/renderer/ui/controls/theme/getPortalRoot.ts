/** Where floating layers are mounted: the open settings dialog or omnibar, else nothing, which means the body. */
export const getPortalRoot = (): HTMLElement | undefined =>
  document.getElementById('settings-dialog') ??
  document.querySelector<HTMLElement>('[data-omnibar="true"]') ??
  undefined;
