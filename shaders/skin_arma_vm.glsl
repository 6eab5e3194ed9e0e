// Weapon skins in first person: the barrel glows as it gets hot.
@form_of skin_arma FIRST_PERSON
@parameters
float aimed 0
@vertex
@use bend_near
