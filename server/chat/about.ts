import { namesOf } from '@/lib/discover/exam-names';

/** Whether something is about a subject: each of its words stands there, by whatever name of the same exam. */
export function isAbout({ words }: { words: string[] }, about: string) {
  const told = about.toLowerCase();
  return words.every((word) => namesOf(word).some((name) => told.includes(name)));
}
