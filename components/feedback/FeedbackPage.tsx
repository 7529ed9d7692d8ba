import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Conversation, QuestionBar } from '@/components/help/Conversation';
import { Button, Screen, Segments } from '@/components/ui';
import { feedbackApi } from '@/lib/api/feedback';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { useAssistant } from '@/lib/help/use-assistant';
import type { StudyFeedbackSource } from '@/lib/launchers/study-help';
import { alert } from '@/lib/platform/dialog';
import { firstCharacters } from '@/lib/text';
import { FeedbackForm } from './FeedbackForm';
import { FeedbackRecords } from './FeedbackRecords';

type Tab = 'assistant' | 'compose' | 'list';
const TABS: { value: Tab; label: string }[] = [
  { value: 'compose', label: '写反馈' },
  { value: 'list', label: '我的反馈' },
];
if (!IS_ANDROID_TEMP) TABS.unshift({ value: 'assistant', label: 'AI需求助手' });

const LEAST_SAID = 2;
const LONGEST = 500;

type Props = { source?: StudyFeedbackSource; draft: string };

/** Where learners write to the makers: with an assistant that knows what there is, by a form, and the answers. */
export function FeedbackPage({ source, draft }: Props) {
  const [tab, setTab] = useState<Tab>('compose');
  const [brought, bring] = useState({ text: draft, count: 0 });
  const assistant = useAssistant(
    feedbackApi.chatStream,
    'feedback-ai',
    '你好！我可以根据产品功能文档，帮你判断诉求是否已有能力覆盖，并一起把需求写清楚。请先说说你的想法。',
  );
  const own = assistant.messages.filter(({ role }) => role === 'user').map(({ content }) => content);
  const takeOver = () => {
    if (own.join('').length < LEAST_SAID) return alert('提示', '请先与助手多聊几句，再使用一键填入。');
    bring({ text: firstCharacters(own.join('\n'), LONGEST), count: brought.count + 1 });
    setTab('compose');
  };
  return (
    <Screen
      title="反馈与需求"
      foot={
        tab === 'assistant' ? (
          <View style={styles.foot}>
            <Button
              small
              kind="soft"
              icon="document-text-outline"
              title="把上述对话一键填入反馈"
              onPress={takeOver}
            />
            <QuestionBar assistant={assistant} placeholder="描述你的想法或疑问…" />
          </View>
        ) : null
      }
    >
      <View style={styles.tabs}>
        <Segments options={TABS} value={tab} onChange={setTab} />
      </View>
      {tab === 'assistant' ? (
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
          <Conversation assistant={assistant} />
        </ScrollView>
      ) : null}
      {/* What is being written stays while the other tabs are looked at. */}
      <View style={tab === 'compose' ? styles.fill : styles.away}>
        <FeedbackForm
          key={brought.count}
          source={source}
          draft={brought.text}
          onSent={() => setTab('list')}
        />
      </View>
      {tab === 'list' ? <FeedbackRecords /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: 16, paddingTop: 12 },
  page: { padding: 16 },
  foot: { gap: 10 },
  fill: { flex: 1 },
  away: { display: 'none' },
});
