import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Conversation, QuestionBar } from '@/components/help/Conversation';
import { Button, Screen, Segments } from '@/components/ui';
import type { AssistantMessage } from '@/lib/api/assistant';
import { feedbackApi } from '@/lib/api/feedback';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { MOST_DESCRIBED } from '@/lib/feedback/draft';
import { useAssistant } from '@/lib/help/use-assistant';
import { alert } from '@/lib/platform/dialog';
import { firstCharacters } from '@/lib/text';

type Tab = 'assistant' | 'compose' | 'list';
const LEAST_SAID = 20;

const transcriptOf = (messages: AssistantMessage[]) => {
  const said = messages
    .map(({ role, content }) => ({ who: role === 'user' ? '用户' : '助手', words: content.trim() }))
    .filter(({ words }) => words);
  const lines = ['【需求预检对话整理】', ...said.map(({ who, words }) => `${who}：${words}`)];
  return firstCharacters(lines.join('\n'), MOST_DESCRIBED);
};

type Props = {
  title: string;
  /** What the tabs with the form and with what was sent are called. */
  names: { compose: string; list: string };
  /** What was said to the assistant becomes the text of the form. */
  takeOver: (text: string) => void;
  /** The form, which may lead to the other tabs; the assistant isn't in every build. */
  compose: (open: { assistant?: () => void; list: () => void }) => ReactNode;
  list: ReactNode;
};

/** Where learners write to the makers: with an assistant that knows what there is, by a form, and the answers. */
export function WritingPage({ title, names, takeOver, compose, list }: Props) {
  const [tab, setTab] = useState<Tab>('compose');
  const assistant = useAssistant(
    feedbackApi.chatStream,
    'feedback-ai',
    '你好！我可以根据产品功能文档，帮你判断诉求是否已有能力覆盖，并一起把需求写清楚。请先说说你的想法。',
  );
  const scroll = useRef<ScrollView>(null);
  const take = () => {
    const text = transcriptOf(assistant.messages);
    const hasSpoken = assistant.messages.some(({ role }) => role === 'user');
    if (!hasSpoken || [...text].length < LEAST_SAID)
      return alert('提示', '请先与助手多聊几句，再使用一键填入。');
    takeOver(text);
    setTab('compose');
    alert('已填入', `内容已写入「${names.compose}」中的问题描述，你可继续编辑后提交。`);
  };
  const tabs: { value: Tab; label: string }[] = [
    { value: 'compose', label: names.compose },
    { value: 'list', label: names.list },
  ];
  if (!IS_ANDROID_TEMP) tabs.unshift({ value: 'assistant', label: 'AI需求助手' });
  return (
    <Screen
      title={title}
      foot={
        tab === 'assistant' ? (
          <View style={styles.foot}>
            <Button
              small
              kind="soft"
              icon="document-text-outline"
              title="把上述对话一键填入反馈"
              onPress={take}
            />
            <QuestionBar assistant={assistant} placeholder="描述你的想法或疑问…" />
          </View>
        ) : null
      }
    >
      <View style={styles.tabs}>
        <Segments options={tabs} value={tab} onChange={setTab} />
      </View>
      {tab === 'assistant' ? (
        <ScrollView
          ref={scroll}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.page}
          onContentSizeChange={() => scroll.current?.scrollToEnd()}
        >
          <Conversation assistant={assistant} />
        </ScrollView>
      ) : null}
      {/* What is on its way goes on while the other tabs are looked at. */}
      <View style={tab === 'compose' ? styles.fill : styles.away}>
        {compose({
          assistant: IS_ANDROID_TEMP ? undefined : () => setTab('assistant'),
          list: () => setTab('list'),
        })}
      </View>
      {tab === 'list' ? list : null}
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
