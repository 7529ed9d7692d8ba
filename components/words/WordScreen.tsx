import type { ComponentType } from 'react';
import { Missing, Screen, SignedIn } from '@/components/ui';
import { useWordPlace, type WordPlace } from '@/lib/words/place';

type Props = { title: string; page: ComponentType<{ place: WordPlace }> };

/** A screen of a book of words, which its address names. */
export function WordScreen({ title, page: Page }: Props) {
  const place = useWordPlace();
  return (
    <SignedIn title={place?.title || title}>
      {place ? (
        <Page key={place.contentId} place={place} />
      ) : (
        <Screen title={title}>
          <Missing title="词书不存在" />
        </Screen>
      )}
    </SignedIn>
  );
}
