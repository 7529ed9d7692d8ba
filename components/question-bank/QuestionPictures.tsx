/*
 * Shows the pictures chosen for a question and lets the learner add or remove them. The list
 * belongs to the parent: this component gets it as a prop and hands back functions that change it.
 * Adding goes from a choice of source through the camera or library to a check, and a picture
 * joins the list only if each step yields something. The add button disappears once the limit is
 * reached.
 */
import { Image, Keyboard, StyleSheet, View } from 'react-native';
import { Icon, Tap, ThemedText } from '@/components/ui';
import { alert, choose } from '@/lib/platform/dialog';
import type { LocalFile } from '@/lib/platform/form-file';
import { mayUseCamera, pickPicture, takePicture } from '@/lib/platform/picture-picker';
import { usePalette } from '@/lib/theme/use-theme';
import { precheckUploadFile } from '@/lib/upload-limits/refusal';
import { useBusy } from '@/lib/use-busy';

/** Says whether a picture may be sent, and tells the learner why not. */
export type PictureCheck = (name: string, type: string, size?: number) => Promise<boolean>;

/** Where a picture comes from, and what to say when that fails. */
const SOURCES = {
  camera: { get: takeIfAllowed, failed: '拍照失败' },
  library: { get: pickPicture, failed: '选择图片失败' },
};

/**
 * SOURCES above refers to this function while the module loads, which works because function
 * declarations are hoisted.
 */
async function takeIfAllowed() {
  if (await mayUseCamera()) return takePicture();
  alert('提示', '需要相机权限才能拍照');
  // Null means that there is no picture, not that something failed, so the caller shows no second
  // message.
  return null;
}

type Props = {
  pictures: LocalFile[];
  most: number;
  disabled?: boolean;
  /**
   * Without a check from the parent, precheckUploadFile decides.
   */
  check?: PictureCheck;
  /**
   * Takes a function rather than a list, since picking and checking take time. A picture removed
   * meanwhile would come back if the list from the start of the pick were written.
   */
  onChange: (change: (pictures: LocalFile[]) => LocalFile[]) => void;
};

/** The pictures that go with a question, and a way to add some. */
export function QuestionPictures({ pictures, most, disabled, check = precheckUploadFile, onChange }: Props) {
  const { border, mutedIcon, cardBackground } = usePalette();
  // Stays busy from the dialog to the end of the check, and the add button is disabled for that
  // time. One pick adds at most one picture, so the limit can't be passed by several at once.
  const { busy: adding, run: add } = useBusy(async () => {
    Keyboard.dismiss();
    const source = await choose<keyof typeof SOURCES | null>({
      title: '添加配图',
      choices: [
        { label: '取消', value: null, cancel: true },
        { label: '拍照', value: 'camera' },
        { label: '从相册选择', value: 'library' },
      ],
    });
    if (!source) return;
    const { get, failed } = SOURCES[source];
    // After a failure the handler returns nothing, so picture is undefined and the check below is
    // skipped, just as for null.
    const picture = await get().catch(() => {
      alert('错误', failed);
    });
    if (picture && (await check(picture.name, picture.type, picture.size)))
      onChange((before) => [...before, picture]);
  });
  return (
    <View style={styles.section}>
      <ThemedText type="label">题目配图（最多 {most} 张，可选）</ThemedText>
      <View style={styles.row}>
        {pictures.map((picture, place) => (
          <View key={picture.uri}>
            <Image
              source={{ uri: picture.uri }}
              aria-label={`配图 ${place + 1}`}
              style={[styles.picture, { borderColor: border }]}
            />
            <Tap
              label={`移除配图 ${place + 1}`}
              disabled={disabled}
              onPress={() => onChange((before) => before.filter((other) => other !== picture))}
              style={[styles.remove, { backgroundColor: cardBackground }]}
            >
              <Icon name="close-circle" size={22} color="#E05C5C" />
            </Tap>
          </View>
        ))}
        {pictures.length < most ? (
          <Tap
            label="添加题目配图，拍照或从相册选择"
            disabled={disabled || adding}
            busy={adding}
            onPress={add}
            style={[styles.picture, styles.add, { borderColor: mutedIcon }]}
          >
            <Icon name="add" size={28} color={mutedIcon} />
          </Tap>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 10 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
  picture: { width: 72, height: 72, borderWidth: 1, borderRadius: 10 },
  add: { borderStyle: 'dashed', alignItems: 'center', justifyContent: 'center' },
  remove: { position: 'absolute', top: -9, right: -9, borderRadius: 11 },
});
