/*
 * Shows a fixed row for the assistant's reminders and below it a row for each joined assistant but
 * the default one. The assistants are loaded first; looks and unread counts are then asked for in
 * the same order and matched to the rows by place, so that order has to be kept throughout. The
 * rows appear when all three loads are ready. A tap leads to a conversation with something unread,
 * or else to a new one.
 */
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import {
  CountBadge,
  EmptyState,
  Loaded,
  Screen,
  SignedIn,
  Tap,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { getJoinedAgents, type JoinedAgent } from '@/lib/api/agents';
import { unreadCounts } from '@/lib/chat/local-settings';
import { chatWith, newChatWith } from '@/lib/chat/opening';
import { ownLooks } from '@/lib/chat/own-look';
import { unheard } from '@/lib/chat/use-conversation';
import { beside, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { clip } from '@/lib/text';
import { usePalette } from '@/lib/theme/use-theme';
import { getRelativeTime, shortMonthDay } from '@/lib/time';

const TITLE = '我的 AI 助手';

/** The assistants that a learner has, and what they tell by themselves. */
export const AgentListPage = () => (
  <SignedIn title={TITLE}>
    <AgentList />
  </SignedIn>
);

function AgentList() {
  const userId = usePerson()?.id;
  const joined = useLoad(getJoinedAgents.orThrow);
  // Empty both while loading and when only the default assistant is joined. The empty state can't
  // be mistaken for loading, as it is drawn inside Loaded.
  const agents = joined.data?.filter(({ is_default }) => !is_default) ?? [];
  const refs = agents.map(({ id, effective_name }) => ({ joinId: id, title: effective_name }));
  // The companion is asked for first and the assistants follow in the order of their rows. Until
  // they are known, false is passed in place of the arguments.
  const looks = useLoad(ownLooks, joined.data ? [{ isCompanion: true }, ...refs] : false);
  // Built from the same filtered array, so the count at a place belongs to the agent at that
  // place.
  const unread = useLoad(
    unreadCounts,
    joined.data
      ? agents.map(({ unread_count, unread_sessions }) => ({ unread_count, unread_sessions }))
      : false,
  );
  // A pull reloads the assistants; the arguments for looks and counts are built anew from what
  // that brings.
  const refreshControl = usePullToRefresh(joined.reload);
  const { softBackground } = usePalette();
  // Takes the companion off the front, which makes the places match again: with three assistants
  // there are four looks, and own[0] belongs to agents[0].
  const [companion, ...own] = looks.data ?? [];
  return (
    <Screen title={TITLE}>
      <Loaded load={beside(joined, looks, unread)}>
        {() => (
          <ScrollView
            showsVerticalScrollIndicator={false}
            refreshControl={refreshControl}
            contentContainerStyle={styles.page}
          >
            <Row
              color={softBackground}
              picture={<Picture url={companion?.avatar} />}
              title={companion?.remark || 'AI 提醒'}
              aside="主动消息"
              line="查看 AI 主动推送的提醒、计划与建议"
              onPress={() => openPath('/companion-feed')}
            />
            {agents.map((agent, place) => (
              <AgentRow
                key={agent.id}
                agent={agent}
                unread={unread.data?.[place]}
                remark={own[place]?.remark}
                onPress={() => openPath('/agent-chat/[joinId]', nextChatWith(agent, userId))}
              />
            ))}
            {agents.length ? null : (
              <EmptyState
                icon="chatbubble-ellipses-outline"
                title="还没有加入更多 AI 助手"
                description="先和默认助手聊聊，或后续再接入助手市场。"
              />
            )}
          </ScrollView>
        )}
      </Loaded>
    </Screen>
  );
}

/** Where something waits to be read, that conversation; else a new one. */
function nextChatWith(agent: JoinedAgent, userId: number | undefined) {
  // A session noted in unheard comes before what the server counts. Without one, an unread_count
  // of 3 leads to last_session_id, while a count of 0 gives null and so a new chat. An unread
  // count with no last session also ends in a new chat.
  const waiting = unheard.get(agent.id) ?? (agent.unread_count ? agent.last_session_id : null);
  return waiting ? chatWith(agent, waiting) : newChatWith(agent, userId);
}

/**
 * The unread count comes from the separate load, not from the agent's own unread_count.
 */
type AgentRowProps = { agent: JoinedAgent; unread?: number; remark?: string | null; onPress: () => void };

/**
 * Each text has something to fall back on, and || lets an empty string fall through as null does:
 * the title goes from the learner's remark to the effective name, the agent's name and a fixed
 * one. Without a picture address the emoji is drawn.
 */
function AgentRow({ agent: joined, unread = 0, remark, onPress }: AgentRowProps) {
  const { effective_name, agent, last_message, last_message_at } = joined;
  const { cardBackground, accentText } = usePalette();
  return (
    <Row
      color={cardBackground}
      picture={
        agent.avatar_url ? (
          <Picture url={agent.avatar_url} />
        ) : (
          <Text style={styles.emoji}>{agent.emoji || '🤖'}</Text>
        )
      }
      title={remark || effective_name || agent.name || 'AI 助手'}
      aside={getRelativeTime(last_message_at, { days: 7, far: shortMonthDay })}
      line={clip(last_message ?? '', 40, '…') || '点击开始对话'}
      badge={<CountBadge count={unread} color={accentText} />}
      onPress={onPress}
    />
  );
}

/**
 * A missing or empty address gives the picture that ships with the app. An address that fails to
 * load is not replaced by it.
 */
const Picture = ({ url }: { url?: string | null }) => (
  <Image source={url ? { uri: url } : require('@/assets/images/quorvellogo.jpg')} style={styles.picture} />
);

type RowProps = {
  color: string;
  picture: React.ReactNode;
  title: string;
  aside: string;
  line: string;
  badge?: React.ReactNode;
  onPress: () => void;
};

/**
 * The label joins title and line, so that a screen reader tells both for the whole row. The box's
 * tint is the primary colour with two hex digits of opacity added: 18 is 24 of 255, about 9
 * percent. That works only while primary is written as six hex digits.
 */
function Row({ color, picture, title, aside, line, badge, onPress }: RowProps) {
  const { border, primary } = usePalette();
  return (
    <Tap
      label={`${title}，${line}`}
      onPress={onPress}
      style={[styles.row, { backgroundColor: color, borderColor: border }]}
    >
      <View style={[styles.box, { backgroundColor: `${primary}18` }]}>{picture}</View>
      <View style={styles.words}>
        <View style={styles.first}>
          <ThemedText numberOfLines={1} style={styles.title}>
            {title}
          </ThemedText>
          <ThemedText type="hint" style={styles.aside}>
            {aside}
          </ThemedText>
        </View>
        <ThemedText type="hint" numberOfLines={1}>
          {line}
        </ThemedText>
      </View>
      {badge}
    </Tap>
  );
}

/**
 * The box cuts its picture to round corners, so the 52 of both has to change together. The title
 * takes the width that the aside leaves and is shortened first.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16, paddingBottom: 24 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 18,
    borderWidth: StyleSheet.hairlineWidth,
    padding: 14,
  },
  box: {
    width: 52,
    height: 52,
    borderRadius: 16,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: 52, height: 52 },
  emoji: { fontSize: 24 },
  words: { flex: 1, gap: 5 },
  first: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, fontSize: 16, fontWeight: '700' },
  aside: { fontSize: 12 },
});
