import { useRef, useState } from 'react';
import { useLoad } from '@/lib/load';
import { usePerson } from '@/lib/person';
import { openVisit } from '@/lib/platform/visit';
import { type ReviewCard, reviewDeck } from '@/lib/recite/deck';
import { type Rated, reportAll, sessionsOf } from '@/lib/recite/round';
import { shuffled } from '@/lib/shuffled';
import { useBusy } from '@/lib/use-busy';
import { RecitePreview } from './RecitePreview';
import { ReciteResults } from './ReciteResults';
import { ReciteRound } from './ReciteRound';

type Round = Extract<Phase, { name: 'round' }>;
type Kept = { learnerId: number | null; round: Round };
type Phase =
  | { name: 'preview' }
  | { name: 'round'; cards: ReviewCard[]; rated: Rated[] }
  | { name: 'results'; rated: Rated[]; endedAt: number };

/** Asks at random about what was studied lately. */
export function RandomRecitePage() {
  const person = usePerson();
  // A round that was begun before a reload belongs to whoever began it.
  return person === undefined ? null : <Recite learnerId={person?.id ?? null} />;
}

function Recite({ learnerId }: { learnerId: number | null }) {
  const [visitedAt] = useState(Date.now);
  const deck = useLoad(reviewDeck, { visit: visitedAt }, { once: true });
  const changing = useBusy(deck.reload);
  const [reopened] = useState(() => {
    const visit = openVisit<Kept | null>();
    return visit.kept?.learnerId === learnerId ? visit : null;
  });
  const [phase, setPhase] = useState<Phase>(reopened?.kept?.round ?? { name: 'preview' });
  const visit = useRef(reopened);
  function keep(round: Round | null) {
    if (round) visit.current ??= openVisit<Kept | null>();
    visit.current?.keep(round && { learnerId, round });
  }
  function go(next: Phase) {
    keep(next.name === 'round' ? next : null);
    setPhase(next);
  }
  if (phase.name === 'round')
    return (
      <ReciteRound
        cards={phase.cards}
        before={phase.rated}
        onRated={(rated) => keep({ ...phase, rated })}
        onFinished={(rated) => go({ name: 'results', rated, endedAt: Date.now() })}
        onLeft={(rated) => {
          // What was answered counts, also where the rest wasn't.
          reportAll(sessionsOf(rated, learnerId, Date.now(), false));
          go({ name: 'preview' });
        }}
      />
    );
  if (phase.name === 'results')
    return (
      <ReciteResults
        rated={phase.rated}
        sessions={sessionsOf(phase.rated, learnerId, phase.endedAt, true)}
        onAgain={() => {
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
          cards: shuffled(deck.data ?? []).slice(0, count),
          rated: [],
        })
      }
    />
  );
}
