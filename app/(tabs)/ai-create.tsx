import { StyleSheet } from 'react-native';
import { RunningTasksPanel } from '@/components/generation/RunningTasksPanel';
import { ComingTab } from '@/components/ui/ComingTab';

export default function AiCreateScreen() {
  return (
    <ComingTab title="AI 创作">
      <RunningTasksPanel style={styles.tasks} />
    </ComingTab>
  );
}

const styles = StyleSheet.create({ tasks: { margin: 16, marginBottom: 0 } });
