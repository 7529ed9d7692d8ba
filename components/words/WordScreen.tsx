import type { ComponentType } from 'react';
import { Missing, Screen, SignedIn } from '@/components/ui';
import { useWordPlace, type WordPlace } from '@/lib/words/place';

type Props = { title: string; page: ComponentType<{ place: WordPlace; title: string }> };

/** A screen of a book of words, which its address names. */
export function WordScreen({ title: usual, page: Page }: Props) {
  const { place, title } = useWordPlace();
  return (
    <SignedIn title={title || usual}>
      {place ? (
        <Page key={place.contentId} place={place} title={title || usual} />
      ) : (
        <Screen title={usual}>
          <Missing title="词书不存在" />
        </Screen>
      )}
    </SignedIn>
  );
}
