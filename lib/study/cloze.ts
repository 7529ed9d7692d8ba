import type { ClozeItem } from '@/lib/api/study-items';
import type { StudyAnswerRecord } from '@/lib/api/study-records';
import { newName } from '@/lib/shelf';
import { isRightAnswer } from './answers';
import { beginClock, type StudyClock, studyTime } from './clock';

/** Sentences with gaps, one after the other. The functions below give the round that follows; none changes one. */
export type ClozeRound = {
  name: string;
  items: ClozeItem[];
  place: number;
  typed: string;
  /** One for each sentence that was answered, in their order. */
  records: StudyAnswerRecord[];
  isFinished: boolean;
  clock: StudyClock;
};

export const beginCloze = (items: ClozeItem[], now: number): ClozeRound => ({
  name: newName(),
  items,
  place: 0,
  typed: '',
  records: [],
  isFinished: false,
  clock: beginClock(now),
});

/** A round as the device keeps it, without its sentences. */
export type KeptCloze = Omit<ClozeRound, 'items' | 'clock'> & {
  /** Until the learner did something last, in milliseconds. */
  took: number;
};
export const keptOf = ({ items: _, clock, ...round }: ClozeRound): KeptCloze => ({
  ...round,
  took: clock.took,
});
export function clozeFrom(kept: KeptCloze | null, items: ClozeItem[]): ClozeRound | undefined {
  if (!kept || kept.records.length > items.length) return;
  const { took, ...round } = kept;
  const place = Math.min(round.place, items.length - 1);
  return { ...round, place, items, clock: beginClock(studyTime(), took) };
}

/** The sentence as it stands on the page, where none of its gaps breaks in two. */
export const sentenceOf = ({ cloze_text, original_text, context }: ClozeItem) =>
  (cloze_text || original_text || context || '').replace(/＿(?=＿)/g, '＿\u2060');

export function judgeTyped(round: ClozeRound): ClozeRound {
  const { items, place, records } = round;
  const item = items[place];
  const typed = round.typed.trim();
  if (!item || !typed || records.length > place) return round;
  const { id, answers = [], cloze_text } = item;
  const record: StudyAnswerRecord = {
    question_id: id,
    is_correct: isRightAnswer(typed, answers, cloze_text ?? ''),
    selected_answer: JSON.stringify(typed),
    correct_answer: JSON.stringify(answers),
    question_type: 'cloze',
    question_index: place,
  };
  return { ...round, records: [...records, record] };
}

/** The answer just found wrong says the same in other words. */
export const acceptTyped = (round: ClozeRound): ClozeRound => ({
  ...round,
  records: round.records.map((record) =>
    record.question_index === round.place ? { ...record, is_correct: true } : record,
  ),
});

/** To the next sentence, or from the last one to the end. */
export const goOn = (round: ClozeRound): ClozeRound =>
  round.place + 1 < round.items.length
    ? { ...round, place: round.place + 1, typed: '' }
    : { ...round, isFinished: true };

export function countRecords({ records }: ClozeRound) {
  const right = records.filter(({ is_correct }) => is_correct).length;
  return { right, wrong: records.length - right };
}
