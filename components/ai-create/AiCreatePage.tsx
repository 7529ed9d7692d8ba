import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { RunningTasksPanel } from '@/components/generation/RunningTasksPanel';
import { Card, GuestLoginBanner, Segments, TabRow, TabScreen } from '@/components/ui';
import { isAwaited } from '@/lib/load';
import { openLanding } from '@/lib/navigation';
import { useIsGuest } from '@/lib/person';
import { GenerationRecords, useGenerationRecords } from './GenerationRecords';
import { LibraryLinks } from './LibraryLinks';
import { PreparedSheet } from './PreparedSheet';
import { RecommendedReading } from './RecommendedReading';
import { TABS } from './tabs';
import { useCreateTab } from './use-create-tab';

const SECTIONS = [
  { value: 'recent', label: '生成记录' },
  { value: 'library', label: '我的资料库' },
] as const;

/** Where files, links and questions become something to learn with, and what came of the last ones. */
export function AiCreatePage() {
  const [section, show] = useState<(typeof SECTIONS)[number]['value']>('recent');
  const isGuest = useIsGuest();
  const { tab, tabs, choose } = useCreateTab(() => show('recent'));
  const records = useGenerationRecords();
  const [visited, visit] = useState([tab.key]);
  if (!visited.includes(tab.key)) visit([...visited, tab.key]);

  return (
    <TabScreen
      title="AI 创作"
      subtitle="上传资料即可一键生成 AI 伴学课、记忆卡、习题、思维图解与答疑讲解，覆盖学习全流程。"
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.list}>
        <View style={styles.tabs}>
          <TabRow options={tabs} value={tab.key} onChange={choose} />
        </View>
        {isGuest ? (
          <GuestLoginBanner
            description="登录后可查看生成记录、保存资料并使用完整 AI 创作功能"
            onPress={openLanding}
          />
        ) : null}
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
          {section === 'recent' ? <GenerationRecords load={records} /> : <LibraryLinks />}
        </Card>
        {section === 'recent' && isAwaited(records) ? null : <RecommendedReading />}
      </ScrollView>
      <PreparedSheet />
    </TabScreen>
  );
}

const styles = StyleSheet.create({
  list: { gap: 12, paddingHorizontal: 16, paddingBottom: 28 },
  tabs: { marginHorizontal: -16 },
  away: { display: 'none' },
  lower: { paddingBottom: 8 },
  sections: { margin: 12, marginBottom: 4 },
});
