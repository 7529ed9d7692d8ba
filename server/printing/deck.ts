import type { DeckChapter } from '../library/drafts';
import type { SentFile } from '../route';
import { cardPackage } from './card-package';
import type { Part } from './parts';
import { fileName, type PrintedFormat, print } from './print';

export type DeckFormat = Exclude<PrintedFormat, 'docx'> | 'apkg';

/** A deck of cards as a file to read, to print or to learn with elsewhere. */
export async function printDeck(
  title: string,
  chapters: DeckChapter[],
  format: DeckFormat,
): Promise<SentFile> {
  if (format !== 'apkg')
    return print({ name: title, parts: partsOf(title, chapters), data: { title, chapters } }, format);
  return { name: fileName(title, format), type: 'application/apkg', bytes: cardPackage(title, chapters) };
}

function partsOf(title: string, chapters: DeckChapter[]): Part[] {
  let place = 0;
  return [
    { kind: 'title', text: title },
    ...chapters.flatMap((chapter): Part[] => [
      ...(chapter.title ? [{ kind: 'section', text: chapter.title } as const] : []),
      ...chapter.cards.flatMap(({ front, back, hint, explanation }): Part[] => [
        { kind: 'stem', text: `${++place}. ${front}` },
        ...Object.entries({ 提示: hint, 答案: back, 解析: explanation }).flatMap(([label, text]): Part[] =>
          text?.trim() ? [{ kind: 'answer', text: `${label}：${text.trim()}` }] : [],
        ),
      ]),
    ]),
  ];
}
