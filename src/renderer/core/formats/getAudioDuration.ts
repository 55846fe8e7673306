/** The play time in seconds of an audio file held in memory. */
export function getAudioDuration(bytes: ArrayBuffer, type = 'audio/mp3'): Promise<number> {
  const address = URL.createObjectURL(new Blob([bytes], { type }));
  const audio = new Audio();
  return new Promise<number>((resolve, reject) => {
    audio.ondurationchange = () => resolve(Number.isFinite(audio.duration) ? audio.duration : 0);
    audio.onerror = () => reject(new Error("Can't calculate duration"));
    audio.src = address;
  }).finally(() => {
    audio.removeAttribute('src');
    audio.load();
    URL.revokeObjectURL(address);
  });
}
