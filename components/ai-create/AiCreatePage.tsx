import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { RunningTasksPanel } from '@/components/generation/RunningTasksPanel';
import { Card, Segments, SmartKeyboardAvoidingView, TabRow, TabScreen } from '@/components/ui';
import { GenerationRecords } from './GenerationRecords';
import { LibraryLinks } from './LibraryLinks';
import { TABS } from './tabs';
import { useCreateTab } from './use-create-tab';

const SECTIONS = [
  { value: 'recent', label: '生成记录' },
  { value: 'library', label: '我的资料库' },
] as const;

/** Where files, links and questions become something to learn with, and what came of the last ones. */
export function AiCreatePage() {
  const { tab, tabs, choose } = useCreateTab();
  const [section, show] = useState<(typeof SECTIONS)[number]['value']>('recent');
  const [visited, visit] = useState([tab.key]);
  if (!visited.includes(tab.key)) visit([...visited, tab.key]);

  return (
    <TabScreen
      title="AI 创作"
      subtitle="上传资料即可一键生成 AI 伴学课、记忆卡、习题、思维图解与答疑讲解，覆盖学习全流程。"
    >
      <SmartKeyboardAvoidingView style={styles.page}>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.list}>
          <TabRow options={tabs} value={tab.key} onChange={choose} />
          {TABS.map(({ key, Card }) =>
            Card && visited.includes(key) ? (
              <View key={key} style={key !== tab.key && styles.away}>
                <Card />
              </View>
            ) : null,
          )}
          <RunningTasksPanel />
          <Card style={styles.lower}>
            <Segments options={SECTIONS} value={section} onChange={show} style={styles.sections} />
            {section === 'recent' ? <GenerationRecords /> : <LibraryLinks />}
          </Card>
        </ScrollView>
      </SmartKeyboardAvoidingView>
    </TabScreen>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  list: { gap: 12, paddingHorizontal: 16, paddingBottom: 28 },
  away: { display: 'none' },
  lower: { paddingBottom: 8 },
  sections: { margin: 12, marginBottom: 4 },
});
