import type { SharedContentPreview } from '@/lib/api/library';
import { formatOf } from '@/lib/library/formats';
import { parseSlidesDeckJson, slideSummaryLine, slidesOf } from '@/lib/slides/deck';
import { firstCharacters } from '@/lib/text';
import type { Context } from '../context';
import type { Content } from './records';

/** So much is read before the folder is claimed; the file itself opens whole. */
const MOST_CARDS = 20;
const MOST_CHARACTERS = 20_000;

/** One content of a shared folder as a taste, in the shape of its kind. */
export async function trialOf(
  context: Context,
  content: Content,
  origin: string,
): Promise<SharedContentPreview> {
  const { trial: kind = 'document' } = formatOf(content.content_format);
  const shown = context.contents.shown(content, origin);
  // The picture is shown whole, not as the small one of a list.
  return {
    kind,
    content: { ...shown, thumbnail_url: null },
    attachments: [],
    groups: [],
    cards: [],
    items: [],
    ...(await tastes[kind]?.(context, content, shown)),
  };
}

type Shown = SharedContentPreview['content'];
type Taste = Partial<SharedContentPreview>;

const tastes: {
  [Kind in SharedContentPreview['kind']]?: (
    context: Context,
    content: Content,
    shown: Shown,
  ) => Taste | Promise<Taste>;
} = {
  async document({ contents }, content, shown) {
    const words = (await contents.wordsOf(content)).join('\n\n');
    const isPlain = formatOf(content.content_format).holds === 'text';
    const content_format = isPlain ? content.content_format : 'markdown';
    // The app shows headings of three ranks.
    const text = isPlain ? words : words.replace(/^#{4,6}(?= )/gm, '###');
    return { content: { ...shown, content_format, extracted_text: beginningOf(text) } };
  },
  /** Of slides, what each of them is about. */
  other({ contents }, content, shown) {
    const deck = parseSlidesDeckJson(contents.textOf(content));
    const lines = deck ? slidesOf(deck).map((slide) => slide.title || slideSummaryLine(slide)) : [];
    const extracted_text = lines.map((line, place) => `${place + 1}. ${line}`).join('\n');
    return { content: { ...shown, content_format: 'markdown', extracted_text } };
  },
  flashcard({ flashcards }, content) {
    const { cards, groups, total_count } = flashcards.of(content);
    return { groups, total_count, cards: cards.slice(0, MOST_CARDS) };
  },
  cloze({ cloze }, content) {
    const items = cloze.of(content);
    return { total_count: items.length, items: items.slice(0, MOST_CARDS) };
  },
  quiz({ store }, { id: content_id }) {
    const bank_id = store.banks.where({ content_id }).map(({ id }) => id);
    const counts = store.bankItems.countBy('group_id', { bank_id });
    return {
      question_count: store.bankItems.count({ bank_id }),
      groups: store.bankGroups
        .where({ bank_id })
        .map(({ id, title }) => ({ id, title, question_count: counts.get(id) ?? 0 })),
      preview_note: '领取后可以练习全部题目',
    };
  },
};

/** With headings of the three levels that the app draws. */
function beginningOf(text: string) {
  const drawn = text.replace(/^#{4,6}(?=\s)/gm, '###');
  const beginning = firstCharacters(drawn, MOST_CHARACTERS);
  return beginning === drawn ? drawn : `${beginning}…`;
}
