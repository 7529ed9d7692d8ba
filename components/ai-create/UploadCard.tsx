import { type ComponentProps, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Icon, MenuSheet, Pill, Spinner, Tap, ThemedText } from '@/components/ui';
import { pickPhoneFile, underWay } from '@/lib/ai-create/from-file';
import { LINK_BADGE, UPLOAD_FORMAT_BADGES, uploadSupportText } from '@/lib/ai-create/upload-formats';
import { UPLOAD_TABS, type UploadTab } from '@/lib/ai-create/upload-tabs';
import { useUploadFormats } from '@/lib/ai-create/use-upload-formats';
import { useUndisturbed } from '@/lib/generation/use-undisturbed';
import { openPath } from '@/lib/navigation';
import { useIsGuest } from '@/lib/person';
import { signedInToCreate } from '@/lib/sign-in/signed-in-first';
import { useStore } from '@/lib/store';
import { usePalette } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';
import { BiliCourseSheet } from './BiliCourseSheet';

type Props = {
  tab: UploadTab;
  /** A way that needs no file. */
  fromLink?: ComponentProps<typeof MenuSheet>['rows'][number];
};

/** Takes a file, from wherever the learner has it, to make something of it. */
function UploadCard({ tab, fromLink }: Props) {
  const { primary } = usePalette();
  const { call, selectMode, ofLibrary } = UPLOAD_TABS[tab];
  const formats = useUploadFormats(tab);
  const isGuest = useIsGuest();
  const way = useStore(underWay).findLast((one) => one.tab === tab);
  const [isChoosing, setChoosing] = useState(false);
  useCloseOnBlur(() => setChoosing(false));
  useUndisturbed(isChoosing);

  const words = way ? way.progress || '上传中...' : `点击${call}`;
  const choose = () => (isGuest ? signedInToCreate() : setChoosing(true));
  return (
    <Card>
      <Tap label={words} onPress={choose} busy={Boolean(way)} style={styles.card}>
        <FormatBadges formats={formats} takesLinks={Boolean(fromLink)} />
        {way ? <Spinner size="large" /> : <Icon name="cloud-upload-outline" size={36} color={primary} />}
        <ThemedText style={styles.call}>{words}</ThemedText>
        <ThemedText type="hint" style={styles.hint}>
          {way
            ? '可以先去做别的，回来接着选'
            : `可从我的文件选择，也可从手机上传文件${formats.includes('image') ? '或图片' : ''}`}
        </ThemedText>
      </Tap>
      <MenuSheet
        visible={isChoosing}
        onClose={() => setChoosing(false)}
        title={call}
        rows={[
          {
            icon: 'folder-open-outline',
            title: '从我的文件中选择',
            hint: ofLibrary,
            onPress: () => openPath('/files', { tab: 'all', selectMode }),
          },
          {
            icon: 'document-outline',
            title: '从手机文件中上传',
            hint: `支持：${uploadSupportText(formats)}`,
            onPress: () => pickPhoneFile(tab, formats),
          },
          ...(fromLink ? [fromLink] : []),
          {
            icon: 'cloud-outline',
            title: '从百度网盘导入',
            hint: '授权后浏览网盘文件，一键导入到翎学并触发生成',
            onPress: () => openPath('/baidu-netdisk', { target_tab: tab }),
          },
        ]}
      />
    </Card>
  );
}

export function CourseCard() {
  const [isOpen, setOpen] = useState(false);
  const fromLink = {
    icon: 'play-circle-outline',
    title: '从 B 站链接导入',
    hint: '粘贴 B 站视频链接，按分 P 生成伴学课程',
    onPress: () => setOpen(true),
  } as const;
  return (
    <>
      <UploadCard tab="course" fromLink={fromLink} />
      <BiliCourseSheet visible={isOpen} onClose={() => setOpen(false)} />
    </>
  );
}
export const FlashcardCard = () => <UploadCard tab="flashcard" />;
export const QuizCard = () => <UploadCard tab="upload" />;

const MANY = 6;

/** The formats that a card takes, at a glance. */
function FormatBadges({ formats, takesLinks }: { formats: string[]; takesLinks: boolean }) {
  const badges = formats.filter((format) => format !== 'image').map((format) => UPLOAD_FORMAT_BADGES[format]);
  return (
    <View style={styles.badges}>
      {takesLinks ? <Pill {...LINK_BADGE} /> : null}
      {badges.slice(0, MANY).map((badge) => badge && <Pill key={badge.label} {...badge} />)}
      {badges.length >= MANY ? <ThemedText type="hint">等格式</ThemedText> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 10, padding: 20 },
  badges: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', alignItems: 'center', gap: 6 },
  call: { fontSize: 16, fontWeight: '600', textAlign: 'center' },
  hint: { fontSize: 13, textAlign: 'center' },
});
