/*
 * Runs a round of a gap text: it loads the items and whatever was left, resumes that round or
 * begins a new one, and offers the actions for answering. Each action makes a new round and hands
 * it to `go`, which sets its clock, shows it and keeps it for a reload. Reports are kept as
 * answers come in, and sent when the round is finished or left.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { studyItemApi } from '@/lib/api/study-items';
import { useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { goOnWith, studiedUntilNow, studyTime } from './clock';
import {
  acceptTyped,
  beginCloze,
  type ClozeRound,
  clozeFrom,
  countRecords,
  goOn,
  judgeTyped,
  type KeptCloze,
  keptOf,
} from './cloze';
import { keepRound } from './kept-round';
import { leftCloze } from './left-cloze';
import { keepStudySession, reportStudySession, type StudySessionInput } from './report';

/** A gap text, the lesson from which it was opened, and who fills it in. */
export type ClozeSource = {
  learnerId: number | null;
  contentId: number;
  nodeId: number | null;
  courseId: number | null;
};

export type ClozeStudy = ReturnType<typeof useClozeStudy>;

export function useClozeStudy({ learnerId, contentId, nodeId, courseId }: ClozeSource) {
  const params = { content_id: contentId, node_id: nodeId ?? undefined };
  const load = useLoad(studyItemApi.getClozeItems, params, { once: true });
  const items = load.data?.items;
  const left = useLoad(leftCloze, { learnerId, contentId }, { fresh: true }).data;
  // Made once, since the keeper remembers its visit and last round between calls. It stays with
  // the learner and content of the first render.
  const [kept] = useState(() => keepRound<KeptCloze>({ learnerId, contentId }));
  const [round, setRound] = useState<ClozeRound | null>(null);
  // What is being answered stays, whatever is loaded again.
  const isBegun = useRef(false);
  // Waits for the items and for what was left. `kept.find` also removes the stored round, so this
  // may run only once, which `isBegun` sees to.
  useLayoutEffect(() => {
    if (!items?.length || !left || isBegun.current) return;
    isBegun.current = true;
    setRound(clozeFrom(kept.find(left.round), items) ?? beginCloze(items, studyTime()));
  }, [kept, left, items]);

  // Returns the timed round because `round` still holds the old one until the next render.
  function go(next: ClozeRound) {
    const timed = { ...next, clock: goOnWith(next.clock, studyTime()) };
    setRound(timed);
    kept.keep(keptOf(timed));
    // Compares the lists themselves: typing copies the round but passes on the same `records`, so
    // a keystroke writes no report.
    if (next.records !== round?.records && next.records.length) keepStudySession(sessionOf(timed));
    return timed;
  }
  // An effect event sees the latest round, though the effect that calls it runs its cleanup just
  // once, on unmount.
  const leave = useEffectEvent(() => {
    // A round without answers counts as over, so nothing is stored for it. A finished one was
    // already reported by `next`.
    kept.leave(!round?.records.length || round.isFinished);
    if (round?.records.length && !round.isFinished) reportStudySession(sessionOf(round));
  });
  useEffect(() => () => leave(), []);

  // Works from the round it is given, as `go` and `next` call it with one that isn't in the state
  // yet.
  function sessionOf(round: ClozeRound): StudySessionInput {
    const { name, items, isFinished, clock, records } = round;
    const { right, wrong } = countRecords(round);
    return {
      round: name,
      learnerId,
      contentId,
      nodeId,
      courseId,
      sessionType: 'cloze',
      sessionSource: 'normal',
      totalCount: items.length,
      correctCount: right,
      wrongCount: wrong,
      isCompleted: isFinished,
      ...studiedUntilNow(clock.took),
      answerDetail: records,
    };
  }
  return {
    load,
    title: load.data?.content.title,
    round,
    type: (typed: string) => round && go({ ...round, typed }),
    confirm() {
      if (!round?.typed.trim()) alert('提示', '请输入答案');
      else go(judgeTyped(round));
    },
    accept: () => round && go(acceptTyped(round)),
    next() {
      if (!round) return;
      const following = go(goOn(round));
      // Asks the round that `go` returned, since `round` is still the one before this step.
      if (following.isFinished) reportStudySession(sessionOf(following));
    },
    // Takes the same items again without another load.
    restart: () => round && go(beginCloze(round.items, studyTime())),
  };
}
