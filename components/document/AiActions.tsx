import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ActionTile } from '@/components/generation/ActionTile';
import { GenerateSheet } from '@/components/generation/GenerateSheet';
import { Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import type { ContentItem } from '@/lib/api/library';
import { AI_GRID_ACTIONS, startFromDocument } from '@/lib/generation/from-document';
import type { GenerateOptions } from '@/lib/generation/options';
import { generateTasksStore, isActive } from '@/lib/generation/tasks';
import { useStore } from '@/lib/store';
import { usePalette } from '@/lib/theme/use-theme';

/** What can be made of a document, and what of that is on its way since the page was opened. */
export function AiActions({ content, title }: { content: ContentItem; title: string }) {
  const { mutedIcon } = usePalette();
  const [isOpen, setOpen] = useState(true);
  const [chosen, choose] = useState<string | null>(null);
  const [starting, setStarting] = useState<string | null>(null);
  const [started, setStarted] = useState<string[]>([]);

  async function start(options: GenerateOptions) {
    setStarting(options.actionKey);
    const task = await startFromDocument(content, title, options);
    if (task) setStarted((before) => [...before, task]);
    setStarting(null);
  }

  return (
    <View style={styles.section}>
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
        <ThemedText style={styles.title}>AI 生成功能</ThemedText>
        <ThemedText type="hint">{isOpen ? '收起' : '展开'}</ThemedText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <View style={styles.grid}>
          {AI_GRID_ACTIONS.map(({ key, ...look }) => (
            <ActionTile
              key={key}
              look={look}
              busy={starting === key}
              disabled={starting !== null}
              onPress={() => choose(key)}
            />
          ))}
        </View>
      ) : null}
      <RunningHere ids={started} />
      <GenerateSheet
        visible={chosen !== null}
        actionKey={chosen ?? ''}
        actionLabel={AI_GRID_ACTIONS.find(({ key }) => key === chosen)?.label ?? ''}
        pageImages={content.pages_images ?? []}
        onClose={() => choose(null)}
        onConfirm={start}
      />
    </View>
  );
}

function RunningHere({ ids }: { ids: string[] }) {
  const { softBackground, border } = usePalette();
  const running = useStore(generateTasksStore)?.filter(
    (task) => isActive(task) && ids.includes(task.task_id),
  );
  if (!running?.length) return null;
  return (
    <View>
      <ThemedText style={styles.title}>生成任务进行中</ThemedText>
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
  title: { flex: 1, fontSize: 15, fontWeight: '600' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  task: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  mark: { width: 38, height: 38, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1 },
});
