import { useState } from 'react';
import { getQuestionBankItems, type QuestionBank, type QuestionBankGroup } from '@/lib/api/question-banks';
import { reloadShown } from '@/lib/load';
import { shareQuestionBank } from '@/lib/question-bank/share';
import type { useQuestionBank } from '@/lib/question-bank/use-question-bank';
import { useBusy } from '@/lib/use-busy';
import { BankCard } from './BankCard';
import { type BankSheet, BankSheets } from './BankSheets';
import { PracticeBar } from './PracticeBar';
import { PractisedChapters } from './PractisedChapters';
import { QuestionPreview } from './QuestionPreview';
import { ReviewTools } from './ReviewTools';

type Props = { bank: QuestionBank; tree: QuestionBankGroup[]; page: ReturnType<typeof useQuestionBank> };

/** A bank, its chapters or else its questions, and everything that can be done with them. */
export function BankPage({ bank, tree, page: { content, progress, live, reviewCounts } }: Props) {
  const [opened, open] = useState<BankSheet | null>(null);
  const { busy: sharing, run: share } = useBusy(() => shareQuestionBank(bank), { failed: '分享失败' });
  const card = (
    <BankCard
      bank={bank}
      chapterCount={tree.filter(({ parent_id }) => !parent_id).length}
      sharing={sharing}
      onMore={() => open('menu')}
    >
      <ReviewTools bankId={bank.id} counts={reviewCounts} onExport={() => open('export')} />
    </BankCard>
  );
  const practice = (title: string) => <PracticeBar title={title} bank={bank} live={live} />;
  return (
    <>
      {tree.length ? (
        <PractisedChapters
          bankId={bank.id}
          tree={tree}
          progress={progress}
          header={
            <>
              {card}
              {practice('章节预览')}
            </>
          }
        />
      ) : (
        <QuestionPreview bank={bank} header={card} heading={practice('题目预览')} />
      )}
      <BankSheets
        bank={bank}
        opened={opened}
        onOpen={open}
        onShare={share}
        onGrown={() => Promise.all([content.reload(), reloadShown(getQuestionBankItems.orThrow)])}
      />
    </>
  );
}
