/** The integration platform takes this many numbers with one request. */
const CHUNK_SIZE = 100;

export const chunkPhoneNumbers = (numbers: readonly string[]): string[][] =>
  Array.from({ length: Math.ceil(numbers.length / CHUNK_SIZE) }, (_, index) =>
    numbers.slice(index * CHUNK_SIZE, (index + 1) * CHUNK_SIZE),
  );
