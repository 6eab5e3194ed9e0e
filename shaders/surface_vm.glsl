// World surfaces on what is held in the hand: laid onto the object, without weather.
@form_of surface FIRST_PERSON
@parameters
float aimed 0
@vertex
@use bend_near
