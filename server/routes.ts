import type { Context } from './context';
import { agentRoutes } from './routes/agents';
import { appRoutes } from './routes/apps';
import { articleRoutes } from './routes/articles';
import { attachmentRoutes } from './routes/attachments';
import { changelogRoutes } from './routes/changelog';
import { channelRoutes } from './routes/channels';
import { chatRoutes } from './routes/chat';
import { cloudDriveRoutes } from './routes/cloud-drive';
import { contentFileRoutes } from './routes/content-files';
import { courseRoutes } from './routes/courses';
import { discoverRoutes } from './routes/discover';
import { episodeRoutes } from './routes/episodes';
import { examCalendarRoutes } from './routes/exam-calendar';
import { explanationRoutes } from './routes/explanations';
import { feedbackRoutes } from './routes/feedback';
import { generationRoutes } from './routes/generation';
import { helpRoutes } from './routes/help';
import { homeRoutes } from './routes/home';
import { libraryRoutes } from './routes/library';
import { mediaLinkRoutes } from './routes/media-links';
import { onboardingRoutes } from './routes/onboarding';
import { photoRoutes } from './routes/photos';
import { practiceSessionRoutes } from './routes/practice-sessions';
import { questionBankRoutes } from './routes/question-banks';
import { questionFileRoutes } from './routes/question-files';
import { questionNoteRoutes } from './routes/question-notes';
import { questionReviewRoutes } from './routes/question-review';
import { questionRoutes } from './routes/questions';
import { requestRoutes } from './routes/requests';
import { scheduleRoutes } from './routes/schedules';
import { shareLinkRoutes } from './routes/share-links';
import { studyGroupRoutes } from './routes/study-groups';
import { studyPlanRoutes } from './routes/study-plans';
import { studyRecordRoutes } from './routes/study-records';
import { testPaperRoutes } from './routes/test-papers';
import { trackingRoutes } from './routes/tracking';
import { userRoutes } from './routes/users';
import { videoLessonRoutes } from './routes/video-lessons';
import { wordbookRoutes } from './routes/wordbooks';

/** Every area that the server answers for, each in a file of its own. */
export const areas: ((context: Context) => void)[] = [
  agentRoutes,
  appRoutes,
  articleRoutes,
  attachmentRoutes,
  changelogRoutes,
  channelRoutes,
  chatRoutes,
  cloudDriveRoutes,
  contentFileRoutes,
  courseRoutes,
  discoverRoutes,
  episodeRoutes,
  examCalendarRoutes,
  explanationRoutes,
  feedbackRoutes,
  generationRoutes,
  helpRoutes,
  homeRoutes,
  libraryRoutes,
  mediaLinkRoutes,
  onboardingRoutes,
  photoRoutes,
  practiceSessionRoutes,
  questionBankRoutes,
  questionFileRoutes,
  questionNoteRoutes,
  questionReviewRoutes,
  questionRoutes,
  requestRoutes,
  scheduleRoutes,
  shareLinkRoutes,
  studyGroupRoutes,
  studyPlanRoutes,
  studyRecordRoutes,
  testPaperRoutes,
  trackingRoutes,
  userRoutes,
  videoLessonRoutes,
  wordbookRoutes,
];
