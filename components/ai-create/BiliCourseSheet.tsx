import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Icon, Tap, ThemedText } from '@/components/ui';
import { insist, useLink } from '@/lib/ai-create/use-link';
import { type BilibiliImportResult, type BilibiliVideoPreview, bilibiliApi } from '@/lib/api/media';
import { isVideoLink, VIDEO_HOSTS } from '@/lib/courses/media-sites';
import { openPath } from '@/lib/navigation';
import { confirm } from '@/lib/platform/dialog';
import { toast } from '@/lib/platform/toast';
import { usePalette } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';
import { webAddress } from '@/lib/web-address';
import { FoundMedia, LinkSheet } from './LinkSheet';

async function read(url: string) {
  const otherwise = '解析失败，请检查链接是否正确';
  const { video } = insist(await bilibiliApi.parse({ url }), otherwise);
  if (!video) throw new Error(otherwise);
  return video;
}

type Props = { visible: boolean; onClose: () => void };

/** Makes a course of a video, a lesson for each chosen part, or of the whole collection that it belongs to. */
export function BiliCourseSheet({ visible, onClose }: Props) {
  const link = useLink<BilibiliVideoPreview>({
    unfit: (text) =>
      !isVideoLink(text) && `请输入有效的 B 站视频链接（包含 BV 号或 ${VIDEO_HOSTS.join(' / ')} 链接）`,
    read,
  });
  const { preview, text, busy, doing, run } = link;
  const [choice, choose] = useState({ of: preview, cids: [] as number[] });
  const all = preview?.pages.map(({ cid }) => cid) ?? [];
  // Of a video that has just been read, every part is chosen.
  const chosen = choice.of === preview ? choice.cids : all;
  const chooseCids = (cids: number[]) => choose({ of: preview, cids });
  const navigation = useNavigation();
  useCloseOnBlur(onClose);

  type Import = { begin: () => Promise<BilibiliImportResult>; name?: string; otherwise: string };
  const importAs = (doing: string, { begin, name, otherwise }: Import) =>
    run(doing, async () => {
      const { course_id, title, collection_title, node_count } = insist(await begin(), otherwise);
      const course = title || collection_title || name || '伴学课程';
      link.type('');
      onClose();
      const created = `「${course}」伴学课程已创建`;
      if (!navigation.isFocused()) return toast(created);
      const made = `${created}（共 ${node_count ?? 0} 个节点），可前往查看`;
      // Not awaited: the next link can be pasted while this question is open.
      confirm('导入成功', made, { yes: '去看看', no: '知道了' }).then((goes) => {
        if (goes && course_id) openPath('/course/[id]', { id: course_id });
      });
    });
  const importParts = ({ title }: BilibiliVideoPreview) =>
    importAs('parts', {
      begin: () => bilibiliApi.importCourse({ url: text, title_hint: title, selected_cids: chosen }),
      name: title,
      otherwise: '导入失败，请稍后重试',
    });
  const importCollection = ({ title, collection }: BilibiliVideoPreview) =>
    importAs('collection', {
      begin: () =>
        bilibiliApi.importCollection({ url: text, title_hint: isName(title) ? title.trim() : null }),
      name: collection?.title,
      otherwise: '合集导入失败，请稍后重试',
    });

  return (
    <LinkSheet
      visible={visible}
      onClose={onClose}
      title="从 B 站链接导入伴学课程"
      label="粘贴链接"
      placeholder="粘贴 B 站链接或 BV 号"
      heading="解析结果"
      nothing="粘贴或输入链接后，点「解析」将在此处显示封面、标题与导入选项预览"
      waiting="正在解析链接…"
      link={link}
    >
      {(video) => (
        <>
          <FoundMedia
            icon="play-circle-outline"
            cover={video.cover_url}
            title={video.title}
            facts={[
              Boolean(video.author_name) && `UP主：${video.author_name}`,
              `共 ${video.page_count ?? video.pages.length} 个分 P`,
            ]}
          />
          <Button
            icon="download-outline"
            title={doing === 'parts' ? '导入中...' : `导入为伴学课程，共 ${chosen.length} 个节点`}
            busy={doing === 'parts'}
            disabled={busy || !chosen.length}
            onPress={() => importParts(video)}
          />
          <ThemedText type="hint">
            共 {chosen.length} 个节点（与已勾选分 P 一一对应）。仅将当前这条链接对应的视频导入为伴学课程（同一
            BV）；多 P 时可在下方调整勾选。
          </ThemedText>
          {video.collection ? (
            <Collection
              collection={video.collection}
              busy={doing === 'collection'}
              disabled={busy}
              onPress={() => importCollection(video)}
            />
          ) : null}
          {video.pages.length > 1 ? (
            <PartChoice pages={video.pages} chosen={chosen} disabled={busy} onChange={chooseCids} />
          ) : null}
        </>
      )}
    </LinkSheet>
  );
}

/** A link or a video's id is no name for a course. */
const isName = (title: string) =>
  Boolean(title.trim()) && !webAddress(title) && !(isVideoLink(title) && /^[!-~]+$/.test(title.trim()));

type CollectionProps = {
  collection: NonNullable<BilibiliVideoPreview['collection']>;
  busy: boolean;
  disabled: boolean;
  onPress: () => void;
};

function Collection({ collection: { total, episodes = [] }, ...button }: CollectionProps) {
  const { border } = usePalette();
  const count = episodes.length;
  return (
    <View style={[styles.collection, { borderColor: border }]}>
      <ThemedText type="label">合集导入为伴学课程</ThemedText>
      <ThemedText type="hint">
        与上一项不同：按 B 站合集导入已加载视频，每条对应伴学课程中的一个节点（多个 BV）。合集共{' '}
        {total ?? count} 集，当前列表共 {count} 个节点。
      </ThemedText>
      <Button
        kind="soft"
        icon="albums-outline"
        title={button.busy ? '导入中...' : `合集导入为伴学课程，共 ${count} 个节点`}
        {...button}
      />
    </View>
  );
}

type PartChoiceProps = {
  pages: BilibiliVideoPreview['pages'];
  /** In the order in which they were chosen. */
  chosen: number[];
  disabled: boolean;
  onChange: (cids: number[]) => void;
};

function PartChoice({ pages, chosen, disabled, onChange }: PartChoiceProps) {
  const { primary, mutedIcon } = usePalette();
  const hasAll = chosen.length === pages.length;
  return (
    <View>
      <View style={styles.head}>
        <ThemedText type="label">
          选择分 P（已选 {chosen.length}/{pages.length}）
        </ThemedText>
        <Tap disabled={disabled} onPress={() => onChange(hasAll ? [] : pages.map(({ cid }) => cid))}>
          <ThemedText type="link">{hasAll ? '取消全选' : '全选'}</ThemedText>
        </Tap>
      </View>
      <ScrollView nestedScrollEnabled style={styles.parts}>
        {pages.map(({ cid, page, part }) => {
          const isChosen = chosen.includes(cid);
          return (
            <Tap
              key={cid}
              role="checkbox"
              aria-checked={isChosen}
              disabled={disabled}
              onPress={() => onChange(isChosen ? chosen.filter((one) => one !== cid) : [...chosen, cid])}
              style={styles.part}
            >
              <Icon
                name={isChosen ? 'checkbox' : 'square-outline'}
                size={20}
                color={isChosen ? primary : mutedIcon}
              />
              <ThemedText type="hint">P{page}</ThemedText>
              <ThemedText numberOfLines={2} style={styles.partTitle}>
                {part}
              </ThemedText>
            </Tap>
          );
        })}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  collection: { gap: 8, borderTopWidth: StyleSheet.hairlineWidth, paddingTop: 12 },
  head: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  parts: { maxHeight: 220 },
  part: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  partTitle: { flex: 1, fontSize: 14 },
});
