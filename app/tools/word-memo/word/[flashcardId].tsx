import { Missing, Screen, SignedIn } from '@/components/ui';
import { WordPage } from '@/components/words/WordPage';
import { useIdParam, useTextParam } from '@/lib/route-params';

const TITLE = '单词详情';

export default function WordMemoWordScreen() {
  const id = useIdParam('flashcardId');
  const bookTitle = useTextParam('bookTitle').trim();
  return (
    <SignedIn title={TITLE}>
      {id ? (
        <WordPage key={id} id={id} bookTitle={bookTitle} />
      ) : (
        <Screen title={TITLE}>
          <Missing title="加载失败或无权访问" />
        </Screen>
      )}
    </SignedIn>
  );
}
