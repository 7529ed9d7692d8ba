import { useState } from 'react';
import { View } from 'react-native';
import { FeedbackForm } from '@/components/feedback/FeedbackForm';
import { HelpDocsHomePanel } from '@/components/help/HelpDocsPanel';
import { Missing, Screen, Segments } from '@/components/ui';
import { sceneOf } from '@/lib/help/scenes';
import { useTextParam } from '@/lib/route-params';

const TABS = [
  { value: 'help', label: '使用帮助' },
  { value: 'feedback', label: '问题反馈' },
] as const;

/** Help and feedback for whoever is in the middle of studying. */
export default function StudyHelpFeedbackScreen() {
  const scene = sceneOf(useTextParam('source'));
  const draft = useTextParam('draft').trim();
  const asked = useTextParam('initialTab');
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>(asked === 'help' ? 'help' : 'feedback');
  return (
    <Screen title="帮助与反馈">
      {scene ? (
        <>
          <View style={{ paddingHorizontal: 16, paddingTop: 12 }}>
            <Segments options={TABS} value={tab} onChange={setTab} />
          </View>
          {tab === 'help' ? <HelpDocsHomePanel scene={scene} /> : null}
          {/* What is being written stays while the help is read. */}
          <View style={tab === 'feedback' ? { flex: 1 } : { display: 'none' }}>
            <FeedbackForm source={scene} draft={draft} />
          </View>
        </>
      ) : (
        <Missing title="缺少有效参数" />
      )}
    </Screen>
  );
}
