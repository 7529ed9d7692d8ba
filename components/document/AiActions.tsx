/*
 * Offers the AI actions for one document in a section that folds, and below it lists the tasks
 * begun from here that are still active. Starting an action yields a task id, which is kept in
 * this component; progress comes from the shared task store, and the two are matched by id. A
 * document marked unreadable shows that text in place of the actions.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ActionButtons } from '@/components/generation/ActionButtons';
import { Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import type { ContentItem } from '@/lib/api/library';
import { AI_GRID_ACTIONS, startFromDocument } from '@/lib/generation/from-document';
import { generateTasksStore, isActive } from '@/lib/generation/tasks';
import { resolvedFormatKey } from '@/lib/library/formats';
import { useStore } from '@/lib/store';
import { usePalette } from '@/lib/theme/use-theme';

/** What can be made of a document, and what of that is on its way since the page was opened. */
export function AiActions({ content, title }: { content: ContentItem; title: string }) {
  const { mutedIcon } = usePalette();
  const [isOpen, setOpen] = useState(true);
  // Lives as long as the component does: after leaving and coming back, tasks begun earlier are no
  // longer listed here, though the store may still hold them.
  const [started, setStarted] = useState<string[]>([]);

  // The running tasks stand outside the fold, so closing the section doesn't hide them.
  return (
    <View style={styles.section}>
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
        <ThemedText type="heading" style={styles.title}>
          AI 生成功能
        </ThemedText>
        <ThemedText type="hint">{isOpen ? '收起' : '展开'}</ThemedText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={mutedIcon} />
      </Tap>
      {isOpen && content.unreadable ? <ThemedText type="hint">{content.unreadable}</ThemedText> : null}
      {isOpen && !content.unreadable ? (
        <ActionButtons
          rows={AI_GRID_ACTIONS}
          source={{ pageImages: content.pages_images ?? [], format: resolvedFormatKey(content) }}
          begin={async (action, options) => {
            const task = await startFromDocument(content, title, action, options);
            // A start that gave no id adds nothing. The update works from the latest list, since
            // another start may have finished during the wait and a list from before it would lose
            // that id. The id also goes back to ActionButtons.
            if (task) setStarted((before) => [...before, task]);
            return task;
          }}
        />
      ) : null}
      <RunningHere ids={started} />
    </View>
  );
}

function RunningHere({ ids }: { ids: string[] }) {
  const { softBackground, border } = usePalette();
  // Both conditions are needed: the store also holds tasks begun elsewhere, and a finished one
  // drops out of the list by itself once isActive is false. A store without a value yet gives
  // undefined, which shows nothing, just like an empty result.
  const running = useStore(generateTasksStore)?.filter(
    (task) => isActive(task) && ids.includes(task.task_id),
  );
  if (!running?.length) return null;
  return (
    <View>
      <ThemedText type="heading" style={styles.title}>
        生成任务进行中
      </ThemedText>
      {running.map(({ task_id, title, progress_text }, place) => (
        <View
          key={task_id}
          style={[
            styles.task,
            place > 0 && { borderTopWidth: StyleSheet.hairlineWidth, borderColor: border },
          ]}
        >
          <View style={[styles.mark, { backgroundColor: softBackground }]}>
            <Spinner />
          </View>
          <View style={styles.words}>
            <ThemedText numberOfLines={1}>{title}</ThemedText>
            <ThemedText type="hint" numberOfLines={1}>
              {progress_text || '生成中...'}
            </ThemedText>
          </View>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: { flex: 1 },
  task: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  mark: { width: 38, height: 38, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1 },
});
