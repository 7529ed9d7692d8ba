/*
 * Ties one practice to the general swipe container: its places, current index and goTo pass
 * straight through, and a place asked for at the side is drawn as a NeighborPreview of the same
 * practice.
 */
import type { ReactNode } from 'react';
import { SwipeContainer } from '@/components/study/SwipeContainer';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { NeighborPreview } from './NeighborPreview';

type Props = { practice: QuestionPractice; children: ReactNode };

export const PracticeSwipeContainer = ({ practice, children }: Props) => (
  <SwipeContainer
    places={practice.places}
    currentIndex={practice.currentIndex}
    goTo={practice.goTo}
    renderAside={(place) => <NeighborPreview practice={practice} index={place} />}
  >
    {children}
  </SwipeContainer>
);
