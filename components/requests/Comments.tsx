/*
 * Holds a request's discussion together with the pieces to show one comment and to write another.
 * `useComments` asks the server first, then changes the loaded list, then reports the difference
 * to `counted`. A server call that throws therefore leaves both the list and the count alone.
 * `CommentBox` sends through `add`, while `Comment` is handed a `remove` already tied to its
 * comment.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button, Card, Settled, Tap, TextField, ThemedText } from '@/components/ui';
import {
  createPlatformRequestComment,
  deletePlatformRequestComment,
  getPlatformRequestComments,
  type PlatformRequestComment,
} from '@/lib/api/requests';
import { toTheEnd, useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';
import { useBusy } from '@/lib/use-busy';
import { useRemoving } from '@/lib/use-removing';
import { useUnsaved } from '@/lib/use-unsaved';

/**
 * Made once for the module, so `useLoad` is given the same function on every render.
 */
const allComments = toTheEnd(getPlatformRequestComments.orThrow);

/**
 * Follows whatever the hook returns, so `CommentBox` needs no type kept by hand.
 */
type Discussion = ReturnType<typeof useComments>;

/** The discussion of a request. What is said or taken back changes it here; `counted` is told by how many. */
export function useComments(request_id: number, counted: (by: number) => unknown) {
  const load = useLoad(allComments, { request_id });
  return {
    load,
    async add(content: string) {
      const comment = await createPlatformRequestComment.orThrow({ request_id, content });
      // Put at the end of the list. When the answer holds no comment the list stays as it is, but
      // the count below still goes up.
      if (comment) load.change((comments) => [...comments, comment]);
      counted(1);
    },
    async remove(comment_id: number) {
      await deletePlatformRequestComment.orThrow({ request_id, comment_id });
      // Filtered by id only after the server has deleted it, so a refused deletion leaves the
      // comment in view.
      load.change((comments) => comments.filter(({ id }) => id !== comment_id));
      counted(-1);
    },
  };
}

/**
 * `remove` takes no id: whoever renders the comment binds it.
 */
type CommentProps = { comment: PlatformRequestComment; remove: () => Promise<unknown> };

/**
 * Only the learner's own comments offer the deletion, which goes through `useRemoving` with a
 * question to confirm.
 */
export function Comment({ comment, remove }: CommentProps) {
  const { author_name, created_at, content, is_mine } = comment;
  const { danger } = usePalette();
  const removing = useRemoving({
    title: '删除评论',
    message: '确定删除这条评论？',
    remove,
  });
  return (
    <Card style={styles.comment}>
      <View style={styles.head}>
        <ThemedText numberOfLines={1} style={styles.author}>
          {author_name}
        </ThemedText>
        <ThemedText type="hint">{shortTime(created_at)}</ThemedText>
      </View>
      <ThemedText style={styles.text}>{content}</ThemedText>
      {is_mine ? (
        <Tap label="删除评论" busy={removing.busy} onPress={removing.run} style={styles.remove}>
          <Text style={[styles.removeLabel, { color: danger }]}>删除</Text>
        </Tap>
      ) : null}
    </Card>
  );
}

export function CommentBox({ comments, onSent }: { comments: Discussion; onSent: () => void }) {
  // What is being typed is kept as unsaved work under the name `comment`. `changed` is empty until
  // something is typed, hence the fallback on the next line.
  const { changed, keep: setText, letGo } = useUnsaved<string>('comment');
  const text = changed ?? '';
  // Counts the comments sent from this box. Each success gives `Settled` a new `shows` value.
  const [sent, count] = useState(0);
  const sending = useBusy(
    async () => {
      // Checked before the sign-in, so nobody is asked to sign in for a blank comment. Text of
      // spaces alone counts as blank.
      if (!text.trim()) return alert('提示', '请输入评论内容');
      // Without a sign-in it ends here, and the text stays in the field.
      if (!(await signedInFirst('需要登录', '登录后即可参与讨论。'))) return;
      await comments.add(text.trim());
      // Only after `add` has succeeded: if that throws, this is never reached and the text is
      // still there to send again.
      letGo();
      count(sent + 1);
      // Comes last, when the comment is already in the list and the field has been let go.
      onSent();
    },
    { failed: '发送失败', otherwise: '请稍后重试' },
  );
  return (
    <View style={styles.box}>
      <View style={styles.field}>
        <TextField
          bare
          multiline
          label="写一条讨论"
          placeholder="写一条讨论…"
          most={2000}
          value={text}
          editable={!sending.busy}
          onChangeText={setText}
          style={styles.lines}
        />
      </View>
      <Settled style={null} shows={sent}>
        <Button title="发送" busy={sending.busy} onPress={sending.run} />
      </Settled>
    </View>
  );
}

const styles = StyleSheet.create({
  comment: { gap: 6, padding: 14 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  author: { flex: 1, fontSize: 13, fontWeight: '600' },
  text: { fontSize: 14, lineHeight: 21 },
  remove: { alignSelf: 'flex-end', paddingHorizontal: 4 },
  removeLabel: { fontSize: 12 },
  box: { flexDirection: 'row', alignItems: 'flex-end', gap: 10 },
  field: { flex: 1 },
  lines: { minHeight: 46, maxHeight: 117 },
});
