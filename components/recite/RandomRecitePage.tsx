import { useState } from 'react';
import { useLoad } from '@/lib/load';
import { usePerson } from '@/lib/person';
import { type ReviewCard, reviewDeck } from '@/lib/recite/deck';
import { type Rated, reportAll, sessionsOf } from '@/lib/recite/round';
import { shuffled } from '@/lib/shuffled';
import { RecitePreview } from './RecitePreview';
import { ReciteResults } from './ReciteResults';
import { ReciteRound } from './ReciteRound';

type Phase =
  | { name: 'preview' }
  | { name: 'round'; cards: ReviewCard[]; startedAt: number }
  | { name: 'results'; rated: Rated[]; startedAt: number };

/** Asks at random about what was studied lately. */
export function RandomRecitePage() {
  const learnerId = usePerson()?.id ?? null;
  const [visit] = useState(Date.now);
  const deck = useLoad(reviewDeck, { visit }, { once: true });
  const [phase, go] = useState<Phase>({ name: 'preview' });
  if (phase.name === 'round')
    return (
      <ReciteRound
        cards={phase.cards}
        onFinished={(rated) => go({ name: 'results', rated, startedAt: phase.startedAt })}
        onLeft={(rated) => {
          // What was answered counts, also where the rest wasn't.
          reportAll(sessionsOf(rated, learnerId, phase.startedAt, false));
          go({ name: 'preview' });
        }}
      />
    );
  if (phase.name === 'results')
    return (
      <ReciteResults
        rated={phase.rated}
        sessions={sessionsOf(phase.rated, learnerId, phase.startedAt, true)}
        onAgain={() => {
          deck.reload();
          go({ name: 'preview' });
        }}
      />
    );
  return (
    <RecitePreview
      load={deck}
      onStart={(count) =>
        go({ name: 'round', cards: shuffled(deck.data ?? []).slice(0, count), startedAt: Date.now() })
      }
    />
  );
}
