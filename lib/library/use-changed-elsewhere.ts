import { useEffect, useEffectEvent } from 'react';
import type { ContentItem } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { confirm } from '@/lib/platform/dialog';
import { useUnsaved } from '@/lib/use-unsaved';

/**
 * Knows what a content said when its learner began to change it. By the time they save, another tab or device may have
 * changed it, too.
 */
export function useChangedElsewhere(content: ContentItem | undefined, isChanged: boolean) {
  const { latest, keep } = useUnsaved<{ text: string }>('text before');
  const remember = useEffectEvent(() => {
    if (!isChanged) keep(null);
    else if (content && !latest()) keep({ text: content.text_content ?? '' });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: what it says later isn't what the change began with.
  useEffect(() => remember(), [isChanged]);
  return {
    /** Asks before a save replaces what came from elsewhere. */
    async mayReplace(content_id: number) {
      const { text_content } = await studyApi.getContent({ content_id });
      const now = text_content ?? '';
      return mayReplaceText(latest()?.text ?? now, now);
    },
    /** What is changed from now on began with this. */
    hasSaved: (text: string) => keep({ text }),
  };
}

/** Asks before a save replaces a text that is no longer what it was `before`. */
export const mayReplaceText = async (before: string, now: string) =>
  before === now || confirm('内容在别处改过', REPLACED, ANSWERS);

const REPLACED = '你打开它之后，另一个页面或设备保存了新的修改。现在保存会覆盖那些修改。';
const ANSWERS = { yes: '覆盖', no: '先不保存', destructive: true };
