import { StyleSheet, View } from 'react-native';
import { Icon, ListRow, ListRowSkeleton, Loaded, Spinner, ThemedErrorBanner } from '@/components/ui';
import type { GenerateTask } from '@/lib/api/generation';
import { getRecentFiles } from '@/lib/api/home';
import { openMade } from '@/lib/generation/open-made';
import { buildGenerationRecords } from '@/lib/generation/records';
import { madeBy, statusOf, taskTypeOf } from '@/lib/generation/task-types';
import { generateTasksStore, isActive } from '@/lib/generation/tasks';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { useStore } from '@/lib/store';

/** What was made lately and is being made, each finished thing a way to itself. */
export function GenerationRecords() {
  const load = useLoad(generateTasksStore.refresh);
  const files = useLoad(getRecentFiles.orThrow, { limit: 30 });
  const followed = useStore(generateTasksStore);
  const records = load.data && followed && buildGenerationRecords(followed, files.data ?? []);
  return (
    <Loaded
      load={{ ...load, data: records }}
      empty={{ icon: 'sparkles-outline', title: '还没有生成记录，上传资料开始创作吧' }}
      failed={() => (
        <ThemedErrorBanner message="AI 创作数据加载失败，请检查网络后重试" onRetry={load.reload} />
      )}
      waiting={
        <View>
          <ListRowSkeleton />
          <ListRowSkeleton />
          <ListRowSkeleton />
        </View>
      }
    >
      {(shown) => (
        <>
          {shown.map((task, place) => (
            <Record key={task.task_id} task={task} divided={place > 0} />
          ))}
          <ListRow divided title="查看全部" onPress={() => openPath('/task-history')} />
        </>
      )}
    </Loaded>
  );
}

function Record({ task, divided }: { task: GenerateTask; divided: boolean }) {
  const { label, glyph, color } = statusOf(task);
  const { task_type, status, title, item_count } = task;
  const size = status === 'completed' && item_count ? `${item_count}项` : '';
  return (
    <ListRow
      divided={divided}
      left={
        <View style={styles.mark}>
          {isActive(task) ? <Spinner color={color} /> : <Icon name={glyph} size={20} color={color} />}
        </View>
      }
      title={title ?? ''}
      subtitle={[taskTypeOf(task_type).label, label, size].filter(Boolean).join(' · ')}
      onPress={madeBy(task) ? () => openMade(task) : undefined}
    />
  );
}

const styles = StyleSheet.create({ mark: { width: 24, alignItems: 'center' } });
