import { useState } from 'react';
import { View } from 'react-native';
import { FeedbackForm, useFeedbackDraft } from '@/components/feedback/FeedbackForm';
import { HelpDocsHomePanel } from '@/components/help/HelpDocsPanel';
import { Card, ListRow, Missing, Screen, Segments } from '@/components/ui';
import { sceneOf } from '@/lib/help/scenes';
import type { StudyFeedbackSource } from '@/lib/launchers/study-help';
import { openPath } from '@/lib/navigation';
import { useTextParam } from '@/lib/route-params';

const TITLE = '帮助与反馈';
const TABS = [
  { value: 'help', label: '使用帮助' },
  { value: 'feedback', label: '问题反馈' },
] as const;
type Tab = (typeof TABS)[number]['value'];

export default function StudyHelpFeedbackScreen() {
  const scene = sceneOf(useTextParam('source'));
  const text = useTextParam('draft').trim();
  const first = useTextParam('initialTab') === 'help' ? 'help' : 'feedback';
  if (scene) return <StudyHelp key={scene} {...{ scene, text, first }} />;
  return (
    <Screen title={TITLE}>
      <Missing title="缺少有效参数" />
    </Screen>
  );
}

type Props = { scene: StudyFeedbackSource; text: string; first: Tab };

/** Help and feedback for whoever is in the middle of studying. */
function StudyHelp({ scene, text, first }: Props) {
  const [tab, setTab] = useState(first);
  const draft = useFeedbackDraft(scene, text);
  // The whole page shows the same draft, which is found by what it began with.
  const openAll = () =>
    openPath('/my/feedback', { source: scene, draft: (draft.fields.content.trim() && text) || undefined });
  return (
    <Screen title={TITLE}>
      <View style={{ paddingHorizontal: 16, paddingTop: 12 }}>
        <Segments options={TABS} value={tab} onChange={setTab} />
      </View>
      {tab === 'help' ? <HelpDocsHomePanel scene={scene} /> : null}
      {/* What is on its way goes on while the help is read. */}
      <View style={tab === 'feedback' ? { flex: 1 } : { display: 'none' }}>
        <FeedbackForm
          draft={draft}
          source={scene}
          brief={{
            more: (
              <Card>
                <ListRow
                  icon="open-outline"
                  title="打开完整反馈页（AI 助手、历史记录）"
                  lines={2}
                  onPress={openAll}
                />
              </Card>
            ),
          }}
        />
      </View>
    </Screen>
  );
}
