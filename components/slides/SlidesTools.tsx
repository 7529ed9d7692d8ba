import { useNavigation } from 'expo-router';
import { type ComponentProps, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, IconButton, MenuSheet, ThemedText, Toggle } from '@/components/ui';
import { generationApi } from '@/lib/api/generation';
import type { SlidesDeck } from '@/lib/api/library';
import { saveDownloadedFile } from '@/lib/downloads';
import { useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { printPdf } from '@/lib/platform/print-pdf';
import { buildSlidesExportHtml, EXPORT_PAGE, slidesFileName } from '@/lib/slides/page';
import { useBusy } from '@/lib/use-busy';

type Switched = Pick<ComponentProps<typeof Toggle>, 'value' | 'onChange'>;
type Props = {
  contentId: number;
  nodeId: number | null;
  title: string;
  deck: SlidesDeck;
  place: { index: number; count: number; go: (index: number) => void };
  notes: Switched;
  demo: Switched;
};

const SOON = '视频合成约 1-3 分钟，完成后视频会出现在「我的资料」。';
/** The server may have none at all, and takes this one then. */
const USUAL_VOICE = { id: 'Cherry', label: '合成视频' };

/** What stands below a slide: what is shown of it, the way through the deck, and the ways to take it home. */
export function SlidesTools({ contentId, nodeId, title, deck, place, notes, demo }: Props) {
  const navigation = useNavigation();
  const [isAsking, setAsking] = useState(false);
  const voices = useLoad(generationApi.listTtsVoices, undefined, { once: true }).data;
  const pdf = useBusy(
    async () => {
      const file = await printPdf(buildSlidesExportHtml(deck), slidesFileName(title, contentId), EXPORT_PAGE);
      if (file && navigation.isFocused()) await saveDownloadedFile(file);
    },
    { failed: '保存 PDF 失败' },
  );
  const video = useBusy(
    async (voice: string) => {
      const { message } = await generationApi.generateSlidesVideoAsync({
        source_content_id: contentId,
        voice,
        theme: deck.theme,
        node_id: nodeId ?? undefined,
      });
      if (navigation.isFocused()) alert('已提交合成', message || SOON);
    },
    { failed: '提交失败' },
  );
  const { index, count, go } = place;
  return (
    <View>
      <SwitchRow label="显示备注" {...notes} />
      <SwitchRow label="自由排版预览（demo）" {...demo} />
      <View style={styles.way}>
        <IconButton
          icon="chevron-back"
          label="上一页"
          disabled={index === 0}
          color={INK}
          onPress={() => go(index - 1)}
        />
        <ThemedText role="status" style={styles.place}>
          {index + 1} / {count}
        </ThemedText>
        <IconButton
          icon="chevron-forward"
          label="下一页"
          disabled={index === count - 1}
          color={INK}
          onPress={() => go(index + 1)}
        />
      </View>
      <View style={styles.exports}>
        <Button
          kind="soft"
          icon="save-outline"
          title="保存 PDF"
          busy={pdf.busy}
          onPress={pdf.run}
          style={styles.export}
        />
        <Button
          kind="soft"
          icon="videocam-outline"
          title={video.busy ? '提交中…' : '导出视频'}
          busy={video.busy}
          onPress={() => setAsking(true)}
          style={styles.export}
        />
      </View>
      <MenuSheet
        visible={isAsking}
        onClose={() => setAsking(false)}
        title={voices?.length ? '选择配音音色' : '导出视频'}
        hint={voices?.length === 0 ? `备注会成为视频的字幕，没有配音。${SOON}` : SOON}
        rows={[
          ...(voices?.length ? voices : [USUAL_VOICE]).map(({ id, label }) => ({
            title: label,
            onPress: () => video.run(id),
          })),
          { title: '取消' },
        ]}
      />
    </View>
  );
}

const SwitchRow = ({ label, ...toggle }: { label: string } & Switched) => (
  <View style={styles.switch}>
    <ThemedText style={styles.label}>{label}</ThemedText>
    <Toggle label={label} {...toggle} />
  </View>
);

const INK = '#1e293b';

const styles = StyleSheet.create({
  switch: { minHeight: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  label: { flex: 1, fontSize: 14 },
  way: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 20 },
  place: { minWidth: 64, fontSize: 15, fontWeight: '600', textAlign: 'center' },
  exports: { flexDirection: 'row', gap: 10, marginTop: 6 },
  export: { flex: 1, paddingHorizontal: 8 },
});
