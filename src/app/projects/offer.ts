import { computed, type Signal } from '@angular/core';
import { answerTo, offered } from '../records/answers';
import { type Choice, isSameChoice } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import type { RecordApiService } from '../records/record-api.service';

export interface Offered<T> {
  /** The field that is kept of a record, and the one that is shown. */
  value: keyof T;
  text: keyof T;
  /** What is offered before anybody searches: everything, unless it is narrowed. */
  filters?: object;
  /** Those who stand in the record already: they stay, whatever the list says. */
  stored?: () => readonly Choice[];
}

/** Records of another kind to pick from. Searches are the server's, and find only who is active. */
export class Offer<T extends object> {
  readonly choices: Signal<readonly Choice[]>;

  constructor(
    private readonly api: RecordApiService<T>,
    private readonly options: Offered<T>,
  ) {
    const { value, text, filters = {}, stored = () => [] } = options;
    const listed = offered(api.search({ filters }));
    this.choices = computed(() => {
      const choices = choicesFrom(listed(), value, text);
      const isListed = (own: Choice) =>
        choices.some((choice) => isSameChoice(choice.value, own.value));
      return [...stored().filter((own) => !isListed(own)), ...choices];
    });
  }

  readonly lookUp = async (search: string): Promise<Choice[]> => {
    const query = { search, offset: 0, limit: 20, filters: { active: '1' } };
    const found = await answerTo(this.api.search(query));
    const { value, text } = this.options;
    return found ? choicesFrom(found, value, text) : [...this.choices()];
  };
}
