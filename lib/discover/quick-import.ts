import { useNavigation } from 'expo-router';
import { bilibiliApi } from '@/lib/api/media';
import { mayBeVideo, VIDEO_HOSTS } from '@/lib/courses/media-sites';
import { openPath } from '@/lib/navigation';
import { useWriter } from '@/lib/person';
import { alert } from '@/lib/platform/dialog';
import { toast } from '@/lib/platform/toast';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { createStore, useStore } from '@/lib/store';
import { useBusy } from '@/lib/use-busy';

/** What was typed stays for whoever typed it, wherever the box is opened next. */
const typed = createStore<{ link: string; writer?: number }>({ link: '' });
const isUnfolded = createStore(false);

/** Makes a course of a video's link in one step. */
export function useQuickImport() {
  const navigation = useNavigation();
  const isOpen = useStore(isUnfolded);
  const writer = useWriter();
  const { link, writer: by = writer } = useStore(typed);
  const shown = by === writer ? link : '';
  const url = shown.trim();
  const { busy, run } = useBusy(
    async () => {
      if (!mayBeVideo(url))
        return alert('链接格式不对', `请输入 B 站视频链接（${VIDEO_HOSTS.join(' 或 ')}）`);
      if (!(await signedInFirst('登录后即可生成课程', '生成的课程会放进你的课程中心。'))) return;
      const { success, course_id, error } = await bilibiliApi.importCourse({ url, use_ai_organize: true });
      if (!success || !course_id) return alert('生成失败', error || '请稍后重试');
      typed.set({ link: '' });
      isUnfolded.set(false);
      if (navigation.isFocused()) openPath('/course/[id]', { id: course_id });
      else toast('视频课程已创建，可在课程中心查看');
    },
    { failed: '生成失败' },
  );
  return {
    isOpen,
    toggle: () => isUnfolded.set(!isOpen),
    link: shown,
    type: (link: string) => typed.set({ link, writer }),
    url,
    busy,
    run,
  };
}
