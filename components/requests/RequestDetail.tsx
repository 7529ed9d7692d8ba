import { useNavigation } from 'expo-router';
import { useRef } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { Button, Card, HeaderButton, Loaded, Missing, Pill, Screen, ThemedText } from '@/components/ui';
import {
  deletePlatformRequest,
  getPlatformRequest,
  getPlatformRequests,
  type PlatformRequest,
} from '@/lib/api/requests';
import { reloadShown, useLoad } from '@/lib/load';
import { goBack } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { stripPrivateBlocksFromDescription } from '@/lib/requests/private-blocks';
import { useVote } from '@/lib/requests/use-vote';
import { type Tint, usePalette, useTint } from '@/lib/theme/use-theme';
import { fullTime } from '@/lib/time';
import { useRemoving } from '@/lib/use-removing';
import { Comment, CommentBox, useComments } from './Comments';
import { StatusBadge } from './StatusBadge';

/** One request in full, with what others say to it. */
export function RequestDetail({ id }: { id: number }) {
  const load = useLoad(getPlatformRequest.orThrow, { request_id: id });
  const change = (fieldsOf: (request: PlatformRequest) => Partial<PlatformRequest>) =>
    load.change((request) => request && { ...request, ...fieldsOf(request) });
  const comments = useComments(id, (by) =>
    // It may not have been told how many there were.
    change(({ comment_count }) => ({ comment_count: Math.max(0, (comment_count ?? 0) + by) })),
  );
  const list = useRef<FlatList>(null);
  const hasSent = useRef(false);
  const showNewest = () => {
    hasSent.current = true;
  };
  const viewer = usePerson();
  const isAuthor = Boolean(viewer && load.data?.author_id === viewer.id);
  return (
    <Screen
      title="需求详情"
      right={isAuthor ? <DeleteRequest id={id} /> : null}
      foot={load.data ? <CommentBox comments={comments} onSent={showNewest} /> : null}
    >
      <Loaded whole load={load}>
        {(request) =>
          request ? (
            <FlatList
              ref={list}
              onContentSizeChange={() => {
                if (hasSent.current) list.current?.scrollToEnd();
                hasSent.current = false;
              }}
              data={comments.load.data ?? []}
              keyExtractor={({ id }) => String(id)}
              keyboardShouldPersistTaps="handled"
              contentContainerStyle={styles.page}
              ListHeaderComponent={
                <View style={styles.top}>
                  <Request request={request} isAuthor={isAuthor} />
                  <Support request={request} change={(votes) => change(() => votes)} />
                  <ThemedText type="heading" style={styles.heading}>
                    讨论 {typeof request.comment_count === 'number' ? `(${request.comment_count})` : ''}
                  </ThemedText>
                </View>
              }
              ListEmptyComponent={
                <Loaded load={comments.load}>
                  {() => (
                    <ThemedText type="hint" style={styles.none}>
                      还没有讨论，来抢沙发吧
                    </ThemedText>
                  )}
                </Loaded>
              }
              renderItem={({ item }) => <Comment comment={item} remove={() => comments.remove(item.id)} />}
            />
          ) : (
            <Missing title="记录不存在或无权查看" />
          )
        }
      </Loaded>
    </Screen>
  );
}

function Request({ request, isAuthor }: { request: PlatformRequest; isAuthor: boolean }) {
  const { title, category_label, created_at, author_name, ai_summary } = request;
  const { accentText, softBackground } = usePalette();
  const description = stripPrivateBlocksFromDescription(request.description);
  const time = fullTime(created_at);
  const notice = noticeOf(request, isAuthor);
  return (
    <Card style={styles.request}>
      <View style={styles.head}>
        <ThemedText style={styles.title}>{title}</ThemedText>
        <StatusBadge request={request} />
      </View>
      <View style={styles.facts}>
        {category_label ? <Pill label={category_label} color={accentText} fill={softBackground} /> : null}
        {time ? <ThemedText type="hint">发布于 {time}</ThemedText> : null}
      </View>
      <ThemedText type="hint">{author_name}</ThemedText>
      {description ? <ThemedText style={styles.text}>{description}</ThemedText> : null}
      {ai_summary?.trim() ? (
        <View>
          <ThemedText type="hint">摘要</ThemedText>
          <ThemedText style={styles.text}>{ai_summary.trim()}</ThemedText>
        </View>
      ) : null}
      {notice ? <Notice {...notice} /> : null}
    </Card>
  );
}

const Notice = ({ text, look }: { text: string; look: Tint }) => {
  const { color, fill } = useTint(look);
  return <Text style={[styles.notice, { color, backgroundColor: fill }]}>{text}</Text>;
};

const LOOKS = {
  hidden: { color: '#4b5563', fill: '#f3f4f6' },
  pending: { color: '#c2410c', fill: '#fff7ed' },
  rejected: { color: '#b91c1c', fill: '#fef2f2' },
};

/** Why it doesn't stand on the board. What the reviewers say is for the author. */
function noticeOf({ is_public, moderation_status, moderation_note }: PlatformRequest, isAuthor: boolean) {
  if (is_public === false) return { text: '该需求未公开，仅你可在广场外查看。', look: LOOKS.hidden };
  if (isAuthor && moderation_status === 'pending')
    return { text: '审核中：通过后将出现在「需求广场」并可被投票。', look: LOOKS.pending };
  if (isAuthor && moderation_status === 'rejected')
    return {
      text: `审核未通过：该需求不会在广场展示。${moderation_note ? `\n理由：${moderation_note}` : ''}`,
      look: LOOKS.rejected,
    };
}

type SupportProps = { request: PlatformRequest; change: Parameters<typeof useVote>[1] };

function Support({ request, change }: SupportProps) {
  const { is_voted, vote_count, is_public, moderation_status } = request;
  const isOnBoard = is_public !== false && (moderation_status ?? 'approved') === 'approved';
  const vote = useVote(request, change);
  return (
    <Button
      kind={is_voted ? 'main' : 'soft'}
      title={`${is_voted ? '已支持 · ' : ''}${vote_count} 支持`}
      disabled={!isOnBoard}
      onPress={vote.run}
    />
  );
}

function DeleteRequest({ id }: { id: number }) {
  const navigation = useNavigation();
  const removal = {
    title: '删除需求',
    message: '删除后无法恢复，确定删除这条需求？',
    remove: () => deletePlatformRequest.orThrow({ request_id: id }),
  };
  const { busy, run } = useRemoving(removal, () => {
    reloadShown(getPlatformRequests.orThrow);
    if (navigation.isFocused()) goBack();
  });
  return <HeaderButton kind="danger" title="删除" busy={busy} onPress={run} />;
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  top: { gap: 12 },
  none: { paddingVertical: 16, textAlign: 'center' },
  request: { gap: 8, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  title: { flex: 1, minWidth: 0, fontSize: 17, lineHeight: 25, fontWeight: '700' },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  text: { fontSize: 15, lineHeight: 23 },
  notice: {
    overflow: 'hidden',
    borderRadius: 10,
    padding: 10,
    fontSize: 13,
    lineHeight: 20,
    fontWeight: '600',
  },
  heading: { marginTop: 8 },
});
