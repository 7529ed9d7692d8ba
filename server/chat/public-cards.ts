import { linkTo } from '@/lib/screens';
import type { Catalogue } from '../discover/catalogue';
import type { Part } from './turn';

export type PublicThing = ReturnType<Catalogue['find']>[number];
export type Shown = ReturnType<PublicThing['show']>;

/** The card that leads to each kind of thing. */
const CARDS = {
  course: ({ id, category }: Shown) => [
    'course_card',
    { category, app_path: linkTo('/course/[id]', { id }) },
  ],
  folder: ({ share_token }: Shown) => [
    'folder_card',
    { app_path: linkTo('/folder/shared/[token]', { token: share_token ?? '' }) },
  ],
  bank: ({ id }: Shown) => ['question_card', { app_path: linkTo('/question-bank/[id]', { id }) }],
  flashcard: ({ share_token }: Shown) => ['flashcard_card', { share_token }],
} satisfies Record<PublicThing['kind'], (thing: Shown) => [string, object]>;

export function cardOf(thing: Shown): Part {
  const [card, data] = CARDS[thing.kind as PublicThing['kind']](thing);
  return { card: String(card), data: { title: thing.title, ...Object(data) } };
}
