/**
 * Saves a blob by clicking a link that is never added to the page. The object URL lives a minute
 * longer, since revoking it at once could break the download. `downloadUrl` fetches the content
 * first and throws on an error status.
 */
export function saveFile(content: Blob, fileName: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

export async function downloadUrl(address: string, fileName: string): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`Download failed with status ${response.status}`);
  saveFile(await response.blob(), fileName);
}
