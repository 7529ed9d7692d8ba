/*
 * Runs a recite round over a shuffled deck, moving between preview, round and results. Each move
 * goes through go, which also keeps or clears the round in the visit, so that a round can be taken
 * up again by the same learner. Ratings are turned into study sessions as they come in, and are
 * reported when the learner leaves early or handed to the results at the end.
 */
import { useRef, useState } from 'react';
import { useLoad } from '@/lib/load';
import { usePerson } from '@/lib/person';
import { openVisit } from '@/lib/platform/visit';
import { type ReviewCard, reviewDeck } from '@/lib/recite/deck';
import { type Rated, reportAll, sessionsOf } from '@/lib/recite/round';
import { newName } from '@/lib/shelf';
import { shuffled } from '@/lib/shuffled';
import { keepStudySession } from '@/lib/study/report';
import { useBusy } from '@/lib/use-busy';
import { RecitePreview } from './RecitePreview';
import { ReciteResults } from './ReciteResults';
import { ReciteRound } from './ReciteRound';

type Round = Extract<Phase, { name: 'round' }>;
type Kept = { learnerId: number | null; round: Round };
type Phase =
  | { name: 'preview' }
  | { name: 'round'; round: string; cards: ReviewCard[]; rated: Rated[] }
  | { name: 'results'; round: string; rated: Rated[]; endedAt: number };

/** Asks at random about what was studied lately. */
export function RandomRecitePage() {
  // Undefined means that the person isn't known yet. Waiting matters, because Recite compares the
  // learner with the kept round only once, when it mounts.
  const person = usePerson();
  // A round that was begun before a reload belongs to whoever began it.
  return person === undefined ? null : <Recite learnerId={person?.id ?? null} />;
}

function Recite({ learnerId }: { learnerId: number | null }) {
  // Date.now is passed as a function, so React calls it once and the deck keeps the same visit
  // time across renders.
  const [visitedAt] = useState(Date.now);
  const deck = useLoad(reviewDeck, { visit: visitedAt }, { once: true });
  const changing = useBusy(deck.reload);
  // A round kept under another learner id is ignored, and the page starts with the preview.
  const [reopened] = useState(() => {
    const visit = openVisit<Kept | null>();
    return visit.kept?.learnerId === learnerId ? visit : null;
  });
  const [phase, setPhase] = useState<Phase>(reopened?.kept?.round ?? { name: 'preview' });
  const visit = useRef(reopened);
  // A visit is opened only when there is a round to keep. Null clears what an open visit holds,
  // and does nothing when none was opened.
  function keep(round: Round | null) {
    if (round) visit.current ??= openVisit<Kept | null>();
    visit.current?.keep(round && { learnerId, round });
  }
  function go(next: Phase) {
    keep(next.name === 'round' ? next : null);
    setPhase(next);
  }
  if (phase.name === 'round') {
    const { round } = phase;
    /** What was answered counts, also where the rest wasn't. */
    const soFar = (rated: Rated[]) =>
      sessionsOf(rated, { round, learnerId, endedAt: Date.now(), isCompleted: false });
    return (
      <ReciteRound
        cards={phase.cards}
        before={phase.rated}
        onRated={(rated) => {
          // The rating goes into the visit but not into the phase, so a reopened round continues
          // with it while this screen keeps the list it began with.
          keep({ ...phase, rated });
          for (const session of soFar(rated)) keepStudySession(session);
        }}
        onFinished={(rated) => go({ name: 'results', round, rated, endedAt: Date.now() })}
        onLeft={(rated) => {
          reportAll(soFar(rated));
          go({ name: 'preview' });
        }}
      />
    );
  }
  // endedAt was fixed on entering this phase, so rendering again doesn't move the end of the
  // round.
  if (phase.name === 'results')
    return (
      <ReciteResults
        rated={phase.rated}
        sessions={sessionsOf(phase.rated, { ...phase, learnerId, isCompleted: true })}
        onAgain={() => {
          // Reloads the deck while the preview is already showing, which learns of it through
          // isChanging.
          changing.run();
          go({ name: 'preview' });
        }}
      />
    );
  return (
    <RecitePreview
      load={deck}
      isChanging={changing.busy}
      onStart={(count) =>
        go({
          name: 'round',
          round: newName(),
          cards: shuffled(deck.data ?? []).slice(0, count),
          rated: [],
        })
      }
    />
  );
}
