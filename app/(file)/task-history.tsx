import { FlatList, StyleSheet } from 'react-native';
import { TaskCard } from '@/components/generation/TaskCard';
import { Loaded, Screen, SignedIn, usePullToRefresh } from '@/components/ui';
import { generateTasksStore } from '@/lib/generation/tasks';
import { useLoad } from '@/lib/load';
import { useStore } from '@/lib/store';

const TITLE = '生成任务历史';

export default function TaskHistoryScreen() {
  return (
    <SignedIn title={TITLE}>
      <TaskHistory />
    </SignedIn>
  );
}

function TaskHistory() {
  const load = useLoad(generateTasksStore.refresh);
  // The store follows the tasks that still run.
  const followed = useStore(generateTasksStore);
  const refreshControl = usePullToRefresh(load.reload);
  return (
    <Screen title={TITLE}>
      <Loaded
        load={{ ...load, data: load.data && followed }}
        empty={{
          icon: 'file-tray-outline',
          title: '暂无生成任务',
          description: '在 AI 创作页上传资料后，生成任务将在这里显示',
        }}
      >
        {(tasks) => (
          <FlatList
            data={tasks}
            keyExtractor={({ task_id }) => task_id}
            renderItem={({ item }) => <TaskCard task={item} />}
            refreshControl={refreshControl}
            contentContainerStyle={styles.list}
          />
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({ list: { gap: 12, padding: 16 } });
