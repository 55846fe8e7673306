/*
 * Edits one question set: its name, the switch for copying to the note, and its questions.
 * `useSetEditor` supplies the set, and each edit goes back to it through `change` as the fields
 * that differ. The question cards hold no text of their own and hand up a whole changed question.
 * A wizard can lie on top at first, and closing it leads to the name field.
 */
import { type KeyboardEvent, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { SmartAnswersQuestion } from '@/renderer/data';
import {
  Badge,
  Button,
  ButtonSize,
  ButtonType,
  Menu,
  MenuItem,
  NotificationTone,
  SettingsCard,
  SettingsPageFrame,
  Switch,
  TextArea,
  TextInput,
  useFocusWhen,
  useSnackbar,
} from '@/renderer/ui';
import { Paragraphs } from '../shared/Paragraphs';
import { createQuestion, QUESTION_LIMIT, useHasLimits } from './questionSets';
import styles from './SmartAnswersSetEditor.module.css';
import { useSetEditor } from './useSetEditor';
import { SmartAnswersWizard } from './wizard/SmartAnswersWizard';

/** For the title and the question, by position. The last pair serves all further ones. */
const PLACEHOLDERS = [
  [
    k.aiFeatues_smartAnswers_settings_detail_question_title_placeholder,
    k.aiFeatues_smartAnswers_settings_detail_question_placeholder,
  ],
  [
    k.aiFeatues_smartAnswers_settings_detail_question_title_placeholder_2,
    k.settingsLabs_settings_smart_answers_question_placeholder_2,
  ],
  [
    k.aiFeatues_smartAnswers_settings_detail_question_title_placeholder_3,
    k.settingsLabs_settings_smart_answers_question_placeholder_3,
  ],
  [
    k.aiFeatues_smartAnswers_settings_detail_question_title_placeholder_generic,
    k.settingsLabs_settings_smart_answers_question_placeholder_generic,
  ],
];

type SmartAnswersSetEditorProps = { setId: string; hasWizard: boolean };

export function SmartAnswersSetEditor({ setId, hasWizard }: SmartAnswersSetEditorProps) {
  const { showSnackbar } = useSnackbar();
  const hasLimits = useHasLimits();
  const { set, change, saveNow, deleteSet } = useSetEditor(setId);
  // `hasWizard` is just the initial value. Once closed, the wizard stays closed although the prop
  // remains true.
  const [isWizardOpen, setIsWizardOpen] = useState(hasWizard);
  const [wasAddRefused, setWasAddRefused] = useState(false);
  // Marks the question added last, so that its card takes the focus while cards that were already
  // stored don't.
  const [addedId, setAddedId] = useState<string>();
  // Turns true when the wizard closes. Without a wizard it stays false, so opening an existing set
  // doesn't ask for the focus.
  const name = useFocusWhen<HTMLInputElement>(hasWizard && !isWizardOpen);
  // Has to follow the hooks above. There is nothing to show or edit without a set.
  if (!set) return null;
  const { questions } = set;
  // Without limits a set is never full, however many questions it has.
  const isFull = hasLimits && questions.length >= QUESTION_LIMIT;

  function addQuestion() {
    // At the limit the button still takes one click, which explains the refusal, and is disabled
    // after that. Deleting a question enables it again, and the next successful addition resets
    // the flag, so the explanation can come once more.
    setWasAddRefused(isFull);
    if (isFull) {
      showSnackbar(
        t(k.aiFeatures_smartAnswers_settings_detail_question_limit_snackbar),
        NotificationTone.INFO,
      );
      return;
    }
    const question = createQuestion();
    // The id is noted together with the change, so the new card can have `autoFocus` from its
    // first render.
    setAddedId(question.id);
    // New questions go to the top, right below the button. The others move down by one and take
    // the placeholders of their new positions, while their ids as keys keep their cards.
    change({ questions: [question, ...questions] });
  }

  function deleteQuestion(questionId: string) {
    const others = questions.filter(({ id }) => id !== questionId);
    // A set keeps at least one card: deleting the only question puts an empty one in its place.
    // That one has a new id, so its card starts afresh.
    change({ questions: others.length > 0 ? others : [createQuestion()] });
  }

  return (
    <SettingsPageFrame
      title={t(k.aiFeatures_smartAnswers_settings_detail_headline)}
      description={<Paragraphs text={t(k.aiFeatues_smartAnswers_settings_detail_subtitle)} />}
    >
      <SettingsCard className={styles.card}>
        <TextInput
          ref={name}
          label={t(k.aiFeatues_smartAnswers_settings_detail_set_name_label)}
          placeholder={t(k.aiFeatues_smartAnswers_settings_detail_set_name_placeholder)}
          value={set.title}
          onChange={(title) => change({ title })}
        />
        <DeleteMenu onDelete={deleteSet} />
        <Switch
          label={t(k.aiFeatues_smartAnswers_settings_detail_autoCopyToNote_toggle_label)}
          subline={t(k.aiFeatues_smartAnswers_settings_detail_autoCopyToNote_toggle_description)}
          checked={!!set.autoCopyToNote}
          onChange={(autoCopyToNote) => {
            // The order matters: `saveNow` follows `change` so that the new position of the switch
            // is part of what is saved. Typed text has no such call here.
            change({ autoCopyToNote });
            void saveNow();
          }}
        />
      </SettingsCard>
      <section className={styles.questions}>
        <header>
          <h3>
            {t(k.aiFeatures_smartAnswers_settings_detail_questions_headline)}{' '}
            <Badge label={questions.length} />
          </h3>
          <Button
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            disabled={isFull && wasAddRefused}
            onClick={addQuestion}
          >
            <Icons.Add size={16} />
            {t(k.aiFeatures_smartAnswers_settings_detail_questions_add_question_button)}
          </Button>
        </header>
        {questions.map((question, index) => (
          <QuestionCard
            key={question.id}
            question={question}
            index={index}
            autoFocus={question.id === addedId}
            onChange={(changed) => change({ questions: questions.with(index, changed) })}
            onAdd={addQuestion}
            onDelete={() => deleteQuestion(question.id)}
          />
        ))}
      </section>
      {isWizardOpen && <SmartAnswersWizard onClose={() => setIsWizardOpen(false)} />}
    </SettingsPageFrame>
  );
}

type QuestionCardProps = {
  question: SmartAnswersQuestion;
  /**
   * The position in the list, which decides just the placeholders. The card's identity is the
   * question's id.
   */
  index: number;
  autoFocus: boolean;
  /**
   * Takes the complete question with one field replaced. The parent puts it at this index in a
   * copy of the list, as `with` leaves the original array untouched.
   */
  onChange: (question: SmartAnswersQuestion) => void;
  /**
   * The same function as the button in the header uses, so the limit also holds for the keyboard.
   */
  onAdd: () => void;
  onDelete: () => void;
};

function QuestionCard({ question, index, autoFocus, onChange, onAdd, onDelete }: QuestionCardProps) {
  // The clamp keeps the index within the four pairs: positions 0 to 2 have their own, while 3 and,
  // say, 7 both give the pair at 3. That is why the lookup can't come back empty.
  const [titlePlaceholder, placeholder] = PLACEHOLDERS[Math.min(index, PLACEHOLDERS.length - 1)]!;

  function addOnShiftEnter(event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>) {
    // Plain Enter keeps its usual effect, such as a line break in the text area. Shift+Enter in a
    // blank field isn't handled either, so empty questions don't pile up.
    if (event.key !== 'Enter' || !event.shiftKey || !event.currentTarget.value.trim()) return;
    // Comes before the check for repeats. Otherwise a held key would add one question and then
    // fill the text area with line breaks.
    event.preventDefault();
    // A held key fires again and again but adds one question.
    if (!event.repeat) onAdd();
  }

  return (
    <div data-leaves-focus>
      <SettingsCard className={styles.card}>
        <TextInput
          id={`question-title-${question.id}`}
          label={t(k.aiFeatues_smartAnswers_settings_detail_question_title_label)}
          placeholder={t(titlePlaceholder)}
          value={question.title ?? ''}
          autoFocus={autoFocus}
          onChange={(title) => onChange({ ...question, title })}
          onKeyDown={addOnShiftEnter}
        />
        <TextArea
          id={`question-input-${question.id}`}
          label={t(k.aiFeatues_smartAnswers_settings_detail_question_label)}
          placeholder={t(placeholder)}
          value={question.question}
          required
          onChange={(text) => onChange({ ...question, question: text })}
          onKeyDown={addOnShiftEnter}
        />
        <DeleteMenu onDelete={onDelete} />
      </SettingsCard>
    </div>
  );
}

/**
 * Used for the whole set and for single questions, depending on the callback. It asks for no
 * confirmation itself: the click on the item calls `onDelete` directly.
 */
const DeleteMenu = ({ onDelete }: { onDelete: () => void }) => (
  <Menu>
    <Menu.Trigger className={styles.menu}>
      <Icons.ContextMenuAlt size={16} />
    </Menu.Trigger>
    <Menu.List>
      <MenuItem critical onClick={onDelete}>
        <Icons.Delete size={16} />
        {t(k.global_button_delete_label)}
      </MenuItem>
    </Menu.List>
  </Menu>
);
