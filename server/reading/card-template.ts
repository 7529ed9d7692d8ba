import type { CardDraft } from '../library/drafts';
import { FIELDS } from '../printing/card-package';
import { textOfHtml, wordsOfHtml } from './html';

export type NoteType = { fields: string[]; templates: { front: string; back: string }[]; hasGaps: boolean };
/** One card of a note: the place of its template, or of its gap, from 0. */
export type NoteCard = { type: NoteType; values: string[]; place: number };

const GAP = '＿＿＿＿';
const ANSWER_LINE = /<hr\s[^>]*id\s*=\s*["']?answer\b[^>]*>/i;
const PLAYED = /\[(?:sound|anki):[^[\]]*\]/g;
const PICTURE = /<img\b/i;

const wordsOf = (html: string) => wordsOfHtml(html.replace(PLAYED, ''));
const saysSomething = (text: string) => /[\p{L}\p{N}\p{S}]/u.test(text.replaceAll(GAP, ''));

type Made = { card?: CardDraft; hasPicture: boolean };

/** A card as its note type's own templates lay it out; none where only pictures or sounds would tell what it asks. */
export function cardOf(card: NoteCard): Made {
  if (card.type.fields.join() === FIELDS.join()) return cameBack(card);
  const template = card.type.templates[card.type.hasGaps ? 0 : card.place];
  if (!template) return { hasPicture: false };
  const hints: string[] = [];
  const asked = filled(template.front, card, false, hints);
  const answered = filled(template.back, card, true, []);
  const [front, whole] = [wordsOf(asked), wordsOf(answered)];
  const below = wordsOf(answered.split(ANSWER_LINE).slice(1).join('<br>'));
  const back = below || (whole.startsWith(`${front}\n`) ? whole.slice(front.length + 1) : whole);
  const isWhole = saysSomething(front) && saysSomething(back) && (!card.type.hasGaps || front.includes(GAP));
  return {
    card: isWhole ? { front, back, hint: wordsOf(hints.join('<br>')) } : undefined,
    hasPicture: PICTURE.test(asked + answered),
  };
}

/** A card that was taken home from here has a field for each of its parts. */
function cameBack({ values }: NoteCard): Made {
  const [front = '', back = '', hint, explanation] = values.map(wordsOf);
  return { card: { front, back, hint, explanation }, hasPicture: false };
}

/** "{{field}}" stands for what the note says, and "{{#field}}…{{/field}}" shows only where it says something. */
function filled(template: string, { type, values, place }: NoteCard, isBack: boolean, hints: string[]) {
  const said = (name: string) => values[type.fields.indexOf(name)]?.trim() ?? '';
  const isShown = (name: string) =>
    name === `c${place + 1}` || PICTURE.test(said(name)) || Boolean(textOfHtml(said(name)));
  const open: boolean[] = [];
  let text = '';
  // Every second part is what stood in brackets.
  for (const [order, part] of template.split(/\{\{([^{}]*)\}\}/).entries()) {
    const tag = part.trim();
    const name = tag.slice(1).trim();
    if (order % 2 && tag.startsWith('/')) open.pop();
    else if (order % 2 && /^[#^]/.test(tag)) open.push(tag.startsWith('#') === isShown(name));
    else if (open.includes(false)) continue;
    else if (order % 2) text += shown(tag);
    else text += part;
  }
  return text;

  /** "hint:field" is covered at first, and "type:field" is where the learner writes the answer. */
  function shown(tag: string) {
    const [field = '', ...ways] = tag
      .split(':')
      .map((one) => one.trim())
      .reverse();
    const value = said(field);
    if (ways.some((way) => way.startsWith('tts'))) return '';
    if (ways.includes('type')) return isBack && !type.hasGaps ? value : '';
    if (ways.includes('cloze')) return withGaps(value, isBack ? undefined : place + 1);
    if (!ways.includes('hint') || isBack) return value;
    hints.push(value);
    return '';
  }
}

/** A text with gaps, "{{c1::answer::hint}}", also within each other; those of the number asked for stay open. */
function withGaps(text: string, asked?: number) {
  const open = [{ text: '', numbers: '' }];
  for (const part of text.split(/(\{\{c[\d,]+::|\}\})/)) {
    const last = open.at(-1);
    const numbers = /^\{\{c([\d,]+)::$/.exec(part)?.[1];
    if (numbers) open.push({ text: '', numbers });
    else if (part === '}}' && open.length > 1) {
      const [answer = '', hint] = open.pop()?.text.split('::') ?? [];
      const isAsked = last?.numbers.split(',').includes(String(asked));
      const before = open.at(-1);
      if (before) before.text += isAsked ? GAP + (hint ? `（${hint}）` : '') : answer;
    } else if (last) last.text += part;
  }
  return open.map((one) => one.text).join('');
}
