import { StyleSheet, View } from 'react-native';
import { Icon, ListRow, ListRowSkeleton, Loaded, Spinner, ThemedErrorBanner } from '@/components/ui';
import type { GenerateTask } from '@/lib/api/generation';
import { getRecentFiles } from '@/lib/api/home';
import { openMade } from '@/lib/generation/open-made';
import { buildGenerationRecords } from '@/lib/generation/records';
import { madeBy, statusOf, taskTypeOf } from '@/lib/generation/task-types';
import { generateTasksStore, isActive } from '@/lib/generation/tasks';
import { beside, type Load, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { useStore } from '@/lib/store';

/** What was made lately, and is being made. */
export function useGenerationRecords(): Load<GenerateTask[]> {
  const files = useLoad(getRecentFiles.orThrow, { limit: 30 });
  const load = beside(useLoad(generateTasksStore.refresh), files);
  const followed = useStore(generateTasksStore);
  return { ...load, data: load.data && followed && buildGenerationRecords(followed, files.data ?? []) };
}

/** Each finished thing is a way to itself. */
export function GenerationRecords({ load }: { load: Load<GenerateTask[]> }) {
  return (
    <Loaded
      load={load}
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
  const { task_type, status, is_deleted, title, item_count } = task;
  const size = status === 'completed' && !is_deleted && item_count ? `${item_count}项` : '';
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
