import type { Documents } from '../backEnd';

export function seedDocuments(_documents: Documents) {}
