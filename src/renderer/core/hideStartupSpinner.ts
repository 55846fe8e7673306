/** Takes away the spinner that the page shows before any script runs. */
export function hideStartupSpinner(): void {
  const spinner = document.getElementById('app-loading-spinner');
  if (spinner) spinner.style.display = 'none';
}
