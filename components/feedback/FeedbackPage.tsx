/*
 * Holds one draft that is filled from two sides: the form edits it, and text handed to takeOver is
 * joined to the description by below. WritingPage supplies the openers, so that choosing a wish
 * leads to the assistant and a sent form to the list.
 */
import { below } from '@/lib/feedback/draft';
import type { StudyFeedbackSource } from '@/lib/launchers/study-help';
import { FeedbackForm, useFeedbackDraft } from './FeedbackForm';
import { FeedbackRecords } from './FeedbackRecords';
import { WritingPage } from './WritingPage';

type Props = { source?: StudyFeedbackSource; text: string };

/** What doesn't work, or could be better; and what the makers say to it. */
export function FeedbackPage({ source, text }: Props) {
  const draft = useFeedbackDraft(source, text);
  return (
    <WritingPage
      title="反馈与需求"
      names={{ compose: '写反馈', list: '我的反馈' }}
      takeOver={(said) => draft.put({ content: below(draft.fields.content, said) })}
      compose={(open) => (
        <FeedbackForm draft={draft} source={source} onWish={open.assistant} onSent={open.list} />
      )}
      list={<FeedbackRecords />}
    />
  );
}
