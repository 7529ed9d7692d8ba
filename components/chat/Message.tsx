import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ReportButton } from '@/components/report/ReportButton';
import { Icon, MarkdownText, Spinner, Tap, ThemedText } from '@/components/ui';
import type { ChatAttachment } from '@/lib/api/agents';
import type { PluginCard } from '@/lib/chat/cards';
import type { ChatMessage } from '@/lib/chat/messages';
import type { ChatActionStep } from '@/lib/chat/steps';
import { copyText } from '@/lib/platform/copy';
import { toast } from '@/lib/platform/toast';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';
import { useStayed } from '@/lib/use-stayed';
import { AssistantAvatar } from './AssistantAvatar';
import { CalendarCard, ConfirmCard, GenericChatCard, PluginSuggestCard } from './ChatCards';
import { isStudyCard, StudyCard } from './StudyCard';

export type MessageActions = {
  openPlugin: (card: PluginCard) => void;
  decide: (message: ChatMessage, action: 'confirm' | 'dismiss') => void;
  openPath: (path: string) => void;
  openWebPage: (url: string, title: string) => void;
  openSettings: () => void;
};
type Props = MessageActions & {
  message: ChatMessage;
  avatar: string | null;
  isLoading: boolean;
  /** Where the conversation is found again. */
  foundIn: string;
};

export const imageIn = ({ content_type }: Pick<ChatAttachment, 'content_type'>) =>
  content_type?.startsWith('image/');

/** Some models need minutes. What they say is kept, whoever waits for it. */
const LONG = 10_000;
function Thinking({ color, foundIn }: { color: string; foundIn: string }) {
  const isLong = useStayed(LONG);
  return (
    <>
      <Spinner color={color} />
      {isLong ? (
        <ThemedText type="hint">还在想。可以先去做别的，回答会留在「{foundIn}」里。</ThemedText>
      ) : null}
    </>
  );
}

/** One thing that was said, or a card in its place. */
export function Message({ message, avatar, isLoading, foundIn, ...actions }: Props) {
  const { role, content, attachments, actionSteps, pluginCard, chatCard } = message;
  const { text, icon, primary } = usePalette();
  const answerColor = useThemeColor({ light: '#f5f5f5', dark: '#2a2a2a' }, 'background');

  async function copy() {
    const words = content.trim();
    if (!words) return;
    const copied = await copyText(words);
    toast(copied ? '消息已复制' : '复制失败，请稍后重试');
  }
  if (role === 'user')
    return (
      <View style={[styles.bubble, styles.own, { backgroundColor: primary }]}>
        {attachments?.map((file) => (
          <Attachment key={file.cos_key} file={file} color="#ffffff" fill="rgba(255,255,255,0.2)" />
        ))}
        {content ? (
          <Tap role="group" dim={1} delayLongPress={250} onLongPress={copy}>
            <Text style={styles.ownText}>{content}</Text>
          </Tap>
        ) : null}
      </View>
    );
  return (
    <View style={styles.answer}>
      <Tap label="助手设置" onPress={actions.openSettings} style={styles.avatar}>
        <AssistantAvatar url={avatar} size={30} />
      </Tap>
      {pluginCard || chatCard ? (
        <View style={styles.card}>
          <Card message={message} {...actions} />
        </View>
      ) : (
        <View style={[styles.bubble, styles.reply, { backgroundColor: answerColor }]}>
          {attachments?.map((file) => (
            <Attachment key={file.cos_key} file={file} color={text} fill="rgba(0,0,0,0.05)" />
          ))}
          {content ? (
            <Tap role="group" dim={1} delayLongPress={250} onLongPress={copy}>
              <MarkdownText baseColor={text}>{content}</MarkdownText>
            </Tap>
          ) : isLoading ? (
            <Thinking color={primary} foundIn={foundIn} />
          ) : null}
          {actionSteps ? <Steps steps={actionSteps} /> : null}
          {content ? (
            <View style={styles.foot}>
              <ReportButton
                variant="compact"
                targetType="agent_message"
                targetId={message.id}
                label="举报此回复"
                color={icon}
              />
            </View>
          ) : null}
        </View>
      )}
    </View>
  );
}

function Card({ message, ...actions }: MessageActions & { message: ChatMessage }) {
  const { pluginCard, chatCard: card } = message;
  if (pluginCard) return <PluginSuggestCard card={pluginCard} onTap={actions.openPlugin} />;
  if (!card) return null;
  const onAction = (action: 'confirm' | 'dismiss') => actions.decide(message, action);
  if (card.type === 'calendar') return <CalendarCard card={card} onAction={onAction} />;
  if (card.type === 'confirm') return <ConfirmCard card={card} onAction={onAction} />;
  if (isStudyCard(card)) return <StudyCard card={card} {...actions} />;
  return <GenericChatCard card={card} />;
}

type AttachmentProps = { file: ChatAttachment; color: string; fill: string };

const Attachment = ({ file, color, fill }: AttachmentProps) => (
  <View style={[styles.file, { backgroundColor: fill }]}>
    <Icon name={imageIn(file) ? 'image-outline' : 'document-outline'} size={14} color={color} />
    <Text numberOfLines={1} style={[styles.fileName, { color }]}>
      {file.filename}
    </Text>
  </View>
);

const STATUSES: Record<string, { word: string; color: string }> = {
  failed: { word: '失败', color: '#f44336' },
  running: { word: '进行中', color: '#ff9800' },
};
const DONE = { word: '完成', color: '#4caf50' };

/** What the assistant did on the way to its reply, folded. */
function Steps({ steps }: { steps: ChatActionStep[] }) {
  const [isOpen, setOpen] = useState(false);
  const { icon, border } = usePalette();
  return (
    <View style={[styles.steps, { borderColor: border }]}>
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.stepsHead}>
        <Icon name="list-outline" size={14} color={icon} />
        <Text style={[styles.stepsTitle, { color: icon }]}>历史执行步骤 ({steps.length})</Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={14} color={icon} />
      </Tap>
      {isOpen
        ? steps.map(({ id, name, status, output }) => {
            const { word, color } = STATUSES[status] ?? DONE;
            return (
              <View key={id} style={styles.step}>
                <View style={styles.stepHead}>
                  <View style={[styles.dot, { backgroundColor: color }]} />
                  <ThemedText numberOfLines={1} style={styles.stepName}>
                    {name}
                  </ThemedText>
                  <Text style={[styles.status, { color }]}>{word}</Text>
                </View>
                {output ? (
                  <ThemedText type="hint" numberOfLines={4}>
                    {output}
                  </ThemedText>
                ) : null}
              </View>
            );
          })
        : null}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: { maxWidth: '85%', gap: 6, borderRadius: 16, paddingHorizontal: 14, paddingVertical: 10 },
  own: { alignSelf: 'flex-end', borderBottomRightRadius: 4 },
  ownText: { color: '#ffffff', fontSize: 15, lineHeight: 22 },
  answer: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  reply: { flexShrink: 1, minWidth: 52, minHeight: 42, borderTopLeftRadius: 4 },
  avatar: { width: 30, height: 30 },
  card: { width: '82%', maxWidth: 420 },
  file: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    borderRadius: 8,
    paddingHorizontal: 8,
    paddingVertical: 5,
  },
  fileName: { maxWidth: 150, fontSize: 13 },
  foot: { alignItems: 'flex-end' },
  steps: { gap: 6, borderTopWidth: StyleSheet.hairlineWidth, paddingTop: 8 },
  stepsHead: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  stepsTitle: { flex: 1, fontSize: 12, fontWeight: '600' },
  step: { gap: 3 },
  stepHead: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 7, height: 7, borderRadius: 4 },
  stepName: { flex: 1, fontSize: 12, lineHeight: 17 },
  status: { fontSize: 12 },
});
