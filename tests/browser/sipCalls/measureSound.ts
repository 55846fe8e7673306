/** What is truly heard on an element: the loudest moment of half a second, with its strongest frequency. */
export async function measureSound(element: HTMLAudioElement | null): Promise<{ level: number; hz: number }> {
  const stream = element?.srcObject;
  if (!(stream instanceof MediaStream) || element?.paused || stream.getAudioTracks().length === 0) {
    return { level: 0, hz: 0 };
  }
  const context = new AudioContext();
  // Without smoothing, each spectrum describes only its own 4096 samples and not earlier moments.
  const analyser = new AnalyserNode(context, { fftSize: 4096, smoothingTimeConstant: 0 });
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  const frequencies = new Float32Array(analyser.frequencyBinCount);
  const loudest = { level: 0, hz: 0 };
  for (const end = performance.now() + 500; performance.now() < end; ) {
    await new Promise((resolve) => setTimeout(resolve, 40));
    analyser.getFloatTimeDomainData(samples);
    // Root mean square: a steady sine with an amplitude of 0.5 gives about 0.35.
    const level = Math.sqrt(samples.reduce((sum, value) => sum + value * value, 0) / samples.length);
    // Pure silence never gets past this, so both results stay 0.
    if (level <= loudest.level) continue;
    analyser.getFloatFrequencyData(frequencies);
    const strongest = frequencies.indexOf(Math.max(...frequencies));
    // Each bin spans the sample rate divided by 4096. At 48000 Hz, bin 38 gives 445 Hz, so the
    // result is accurate to some 12 Hz.
    Object.assign(loudest, { level, hz: Math.round((strongest * context.sampleRate) / analyser.fftSize) });
  }
  await context.close();
  return loudest;
}
