import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { bilibiliApi } from '@/lib/api/media';
import { isVideoLink, VIDEO_HOSTS } from '@/lib/courses/media-sites';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { createStore, useStore } from '@/lib/store';
import { useBusy } from '@/lib/use-busy';

/** What was typed stays, wherever the box is opened next. */
const link = createStore('');

/** Makes a course of a video's link in one step. */
export function useQuickImport() {
  const navigation = useNavigation();
  const [isOpen, setOpen] = useState(false);
  const url = useStore(link).trim();
  const { busy, run } = useBusy(
    async () => {
      if (!isVideoLink(url))
        return alert('链接格式不对', `请输入 B 站视频链接（${VIDEO_HOSTS.join(' 或 ')}）`);
      const { success, course_id, error } = await bilibiliApi.importCourse({ url, use_ai_organize: true });
      if (!success || !course_id) return alert('生成失败', error || '请稍后重试');
      link.set('');
      setOpen(false);
      if (navigation.isFocused()) openPath('/course/[id]', { id: course_id });
    },
    { failed: '生成失败' },
  );
  return { isOpen, toggle: () => setOpen(!isOpen), link: useStore(link), type: link.set, url, busy, run };
}
