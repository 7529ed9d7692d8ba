/*
 * Offers the ways to create something as rows in a bottom sheet. The rows come from a list that is
 * built once when the module loads, and the build flag decides whether the two AI entries are in
 * it. A press first tells the parent to close, then runs the row's own navigation. The sheet keeps
 * no state, so whether it is visible rests with its parent.
 */
import { StyleSheet, View } from 'react-native';
import { BottomSheet, Icon, type IconName, ListRow } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { openCreation, openPath } from '@/lib/navigation';
import { HomePreviewTheme } from '@/lib/theme/colors';
import { useTint } from '@/lib/theme/use-theme';

type Way = { icon: IconName; title: string; hint: string; open: () => void };

const WAYS: Way[] = [
  { icon: 'radio-outline', title: '频道', hint: '按主题追更的内容订阅', open: () => openPath('/channels') },
  { icon: 'folder-outline', title: '资料', hint: '上传文件，沉淀到资料库', open: () => openPath('/files') },
];
// Both go in front in the order written, so the sheet shows 课程, 题库, 频道, 资料; with the flag set it
// shows just 频道 and 资料.
if (!IS_ANDROID_TEMP)
  WAYS.unshift(
    {
      icon: 'library-outline',
      title: '课程',
      hint: '上传资料，AI 生成结构化课程',
      open: () => openCreation('course'),
    },
    {
      icon: 'checkbox-outline',
      title: '题库',
      hint: '上传资料，AI 生成练习题',
      open: () => openCreation('upload'),
    },
  );

/** What a learner can make themselves. */
export const CreateSheet = ({ visible, onClose }: { visible: boolean; onClose: () => void }) => (
  <BottomSheet visible={visible} onClose={onClose} title="创建">
    {WAYS.map(({ icon, title, hint, open }, place) => (
      <ListRow
        key={title}
        left={<Tile icon={icon} />}
        title={title}
        subtitle={hint}
        divided={place > 0}
        onPress={() => {
          // Closing comes first, so that the parent's visible flag is already cleared when the
          // screen changes.
          onClose();
          open();
        }}
      />
    ))}
  </BottomSheet>
);

function Tile({ icon }: { icon: IconName }) {
  const { color, fill } = useTint({ color: HomePreviewTheme.primary, fill: '#EEF2FF' });
  return (
    <View style={[styles.tile, { backgroundColor: fill }]}>
      <Icon name={icon} size={26} color={color} />
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { width: 36, height: 36, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
});
