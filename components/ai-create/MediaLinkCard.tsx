import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Card, Icon, Pill, Tap, ThemedText } from '@/components/ui';
import { mediaOf } from '@/lib/ai-create/media';
import { LINK_BADGE } from '@/lib/ai-create/upload-formats';
import { insist, useLink } from '@/lib/ai-create/use-link';
import { type MediaLinkPreview, mediaSingleApi } from '@/lib/api/media';
import { isMediaLink } from '@/lib/courses/media-sites';
import { leaveOutOfNews } from '@/lib/generation/news';
import { progressOf, taskTypeOf } from '@/lib/generation/task-types';
import { generateTasksStore } from '@/lib/generation/tasks';
import { useIsGuest } from '@/lib/person';
import { alert } from '@/lib/platform/dialog';
import { signedInToCreate } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';
import { FoundMedia, LinkSheet } from './LinkSheet';

const BADGES = [
  LINK_BADGE,
  { label: 'B 站', color: '#dc2626', fill: '#fef2f2' },
  { label: '小宇宙', color: '#b45309', fill: '#fffbeb' },
];

async function read(url: string) {
  const otherwise = '解析失败，请检查链接是否可访问';
  const { preview } = insist(await mediaSingleApi.parse({ url }), otherwise);
  if (!preview) throw new Error(otherwise);
  return preview;
}

/** Turns what is said in a video or a podcast into questions to read along with. */
export function MediaLinkCard() {
  const { primary } = usePalette();
  const isGuest = useIsGuest();
  const [isOpen, setOpen] = useState(false);
  const link = useLink<MediaLinkPreview>({
    unfit: (text) => !isMediaLink(text) && '暂只支持 B 站视频与小宇宙播客链接，请粘贴对应平台的单条链接',
    read,
  });
  useCloseOnBlur(() => setOpen(false));

  const importMedia = ({ platform, title, web_url }: MediaLinkPreview) =>
    link.run('import', async () => {
      const otherwise = '导入失败，请稍后重试';
      const asked = { url: link.text || web_url || '', title_hint: title };
      const begun = insist(await mediaSingleApi.importSingleContent(asked), otherwise);
      const { audio_fetch_task_id: listening, question_study_task_id: guide } = begun;
      if (!listening && !guide) throw new Error(otherwise);
      // Their guide is what the learner waits for, and tells also why it couldn't be made.
      if (guide && listening) leaveOutOfNews(listening);
      if (guide)
        generateTasksStore.addOptimistic({
          task_id: guide,
          task_type: 'question_study',
          status: 'pending',
          title: `${title} - 问题导览`,
          progress_text: '等待音频转写完成后开始生成...',
        });
      const task_type = platform === 'bilibili' ? 'bili_audio_fetch' : 'podcast_audio_fetch';
      const progress_text = progressOf(taskTypeOf(task_type));
      if (listening)
        generateTasksStore.addOptimistic({ task_id: listening, task_type, title, progress_text });
      link.type('');
      setOpen(false);
      alert(
        '任务已创建',
        '音频识别 + 问题导览生成已排队，完成后会通知你。仅支持单条内容；如需多节点请使用「AI 伴学课」。',
      );
    });
  function open() {
    if (isGuest) return signedInToCreate();
    link.forgetError();
    setOpen(true);
  }

  return (
    <Card>
      <Tap label="点击粘贴单条 B 站 / 小宇宙链接" onPress={open} style={styles.card}>
        <View style={styles.badges}>
          {BADGES.map((badge) => (
            <Pill key={badge.label} {...badge} />
          ))}
        </View>
        <Icon name="link-outline" size={36} color={primary} />
        <ThemedText style={styles.call}>点击粘贴单条 B 站 / 小宇宙链接</ThemedText>
        <ThemedText type="hint" style={styles.hint}>
          AI 会先抓取音频转写，再生成核心问题导览；仅支持单条内容
        </ThemedText>
      </Tap>
      <LinkSheet
        visible={isOpen}
        onClose={() => setOpen(false)}
        title="粘贴 B 站 / 小宇宙链接"
        label="粘贴单条链接"
        placeholder="支持 B 站视频链接 / 小宇宙单期播客链接"
        hint="仅支持单条内容；如需多节点学习请使用「AI 伴学课」。"
        heading="识别结果"
        nothing="粘贴 B 站视频 / 小宇宙播客链接后，点「解析」即可看到识别结果"
        waiting="正在识别链接…"
        link={link}
      >
        {(preview) => (
          <>
            <FoundMedia cover={preview.cover_url} title={preview.title} {...mediaOf(preview)} />
            <Button
              icon="sparkles"
              title={link.doing === 'import' ? '正在创建任务...' : '生成问题导览'}
              busy={link.doing === 'import'}
              onPress={() => importMedia(preview)}
            />
            <ThemedText type="hint">
              后端将抓取音频 → ASR 转写 → 自动生成核心问题导览。可在下方任务列表查看进度。
            </ThemedText>
          </>
        )}
      </LinkSheet>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 10, padding: 20 },
  badges: { flexDirection: 'row', gap: 6 },
  call: { fontSize: 16, fontWeight: '600', textAlign: 'center' },
  hint: { fontSize: 13, textAlign: 'center' },
});
