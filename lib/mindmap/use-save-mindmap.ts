/*
 * Turns the edited map into Markdown and sends it to the server as the content's new text.
 * Sign-in, the warning about loss and the check for changes made elsewhere come first, and a no to
 * one of them ends the save with nothing written.
 */
import { useNavigation } from 'expo-router';
import { studyApi } from '@/lib/api/study';
import type { ContentText } from '@/lib/library/content-text';
import { useChangedElsewhere } from '@/lib/library/use-changed-elsewhere';
import type { ChangeableLoad } from '@/lib/load';
import { alert, confirm } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { countLevels, MOST_LEVELS, mindmapTreeToMarkdown, saysMoreThanItsMap } from './tree';
import type { Mindmap } from './use-mindmap';

/** Writes the map back as headings, after asking where that would lose something. */
export function useSaveMindmap(content_id: number, load: ChangeableLoad<ContentText>, map: Mindmap) {
  const navigation = useNavigation();
  const elsewhere = useChangedElsewhere(load.data?.content, map.isChanged);
  return useBusy(
    async () => {
      const { tree } = map;
      if (!tree) return;
      if (!(await signedInFirst('提示', '请先登录后再保存'))) return;
      const losesSome = saysMoreThanItsMap(load.data?.text ?? '') || countLevels(tree) > MOST_LEVELS;
      if (losesSome && !(await confirm('提示', LOSS, { yes: '仍要保存' }))) return;
      if (!(await elsewhere.mayReplace(content_id))) return;
      const text_content = mindmapTreeToMarkdown(tree);
      // When this throws, nothing below runs, so the map isn't let go and the loaded text stays as
      // it was.
      await studyApi.updateContent({ content_id, text_content });
      elsewhere.hasSaved(text_content);
      await load.change(({ content }) => ({ content: { ...content, text_content }, text: text_content }));
      map.letGo(tree);
      // The learner may have gone to another screen while the save ran, and gets no message there.
      if (navigation.isFocused()) alert('已保存');
    },
    { failed: '保存失败', otherwise: '请重试' },
  );
}

const LOSS = `保存后只留下 ${MOST_LEVELS} 级以内的标题，标题以外的文字会丢失。`;
